/*
 * Founds three workspaces, all owned by Mara, at different ages and for different uses. The first
 * is filled with colleagues, a logo and a domain, the second gets an open invitation, and the
 * third stays bare. Each begins with `found`, whose returned member supplies the workspace id and
 * the inviter for the steps after it.
 */
import type { Backend } from "backend/context";
import { storeBytes } from "backend/files/storage";
import {
  type DemoPerson,
  type DemoWorkspace,
  demoEditorId,
  demoPeople,
  demoWorkspaces,
  seedId,
} from "backend/seed/cast";
import { daysAgo } from "backend/seed/time";
import { symbolSvg, vesperLine } from "backend/services/companies";
import { invite } from "backend/workspaces/invitations";
import type { Member } from "backend/workspaces/members";
import { addMember, createWorkspace } from "backend/workspaces/membership";
import { writeWorkspaceRecords } from "backend/workspaces/records";
import type { WorkspaceRow } from "backend/workspaces/workspaces";

export function seedWorkspaces(backend: Backend): void {
  const owner = found(backend, "vesper", {
    picture: storeLogo(backend),
    createdAt: daysAgo(400),
    primaryUse: "work",
    companySize: "11-50",
  });
  const colleagues: readonly DemoPerson[] = ["tomas", "mira", "jonas", "leyla", "bram"];
  // They join 50 days apart, from Tomas 380 days ago to Bram 180 days ago, all after the founding
  // 400 days ago. A ninth colleague would get a date in the future.
  for (const [index, person] of colleagues.entries()) {
    addMember(backend, {
      workspaceId: owner.workspaceId,
      userId: demoPeople[person].userId,
      editorId: demoEditorId(person),
      role: person === "tomas" ? "admin" : "member",
      source: "invitation",
      inviter: owner.editorId,
      createdAt: daysAgo(380 - 50 * index),
    });
  }
  backend.db.insert("discoverableDomains", { domain: "vesper.example", workspaceId: owner.workspaceId });
  writeWorkspaceRecords(backend, owner.workspaceId);

  const teacher = found(backend, "studio", { createdAt: daysAgo(30), primaryUse: "education", plan: "free" });
  // Noor is only invited, by e-mail address, and not added as a member.
  invite(backend, teacher, demoPeople.noor.email);

  found(backend, "ostrel", { createdAt: daysAgo(20), primaryUse: "work" });
}

function found(backend: Backend, workspace: DemoWorkspace, fields: Partial<WorkspaceRow>): Member {
  // Mara is one user everywhere, but her editor id is made for each workspace.
  const owner = { userId: demoPeople.mara.userId, editorId: demoEditorId("mara", workspace) };
  // The fields come last, so they win over the defaults of the cast.
  return createWorkspace(backend, { ...demoWorkspaces[workspace], ...fields }, owner);
}

function storeLogo(backend: Backend): string {
  const asset = { assetId: seedId("logo", "vesper"), type: "image/svg+xml", filename: "vesper.svg" };
  return storeBytes(backend, asset, symbolSvg(vesperLine));
}
