/*
 * Decides who may listen on a realtime channel and signs the permission. The endpoint checks the
 * person's rights and gives out a text made by authText; holderOf later makes the same text again
 * from the connection's own values and compares. Nothing has to be stored in between, and a
 * permission is of no use on another socket or channel.
 */
import type { ChannelAuth, ChannelName, PresenceMember } from "api/realtime";
import type { Backend } from "backend/context";
import { actingEditor, getDocument } from "backend/documents/documents";
import { endpoint } from "backend/http/endpoint";
import { textual } from "backend/http/schemas";
import { displayName } from "backend/people/people";
import { documentIdOf, rightsOn, subjectOf } from "backend/realtime/channels";
import { forbidden } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import type { UserId } from "model/types";
import { z } from "zod";

/** It names the person, so that the subscription can end with their right. */
function authText(backend: Backend, userId: UserId, socketId: string, channel: string, channelData = ""): string {
  // The id stands in the open for holderOf to read and is also among the signed values, so
  // changing it breaks the signature.
  return `${userId}:${sign(backend, "channel", userId, socketId, channel, channelData)}`;
}

/** To whom we have given this authorisation for this connection and channel; nothing for a forged one. */
export function holderOf(
  backend: Backend,
  socketId: string,
  channel: string,
  given: Partial<ChannelAuth>,
): UserId | undefined {
  const { auth = "", channel_data } = given;
  // The id is only a claim until the comparison; a missing auth gives an empty one and fails
  // there.
  const [userId = ""] = auth.split(":");
  return isSameSecret(auth, authText(backend, userId, socketId, channel, channel_data)) ? userId : undefined;
}

export const authorizeChannel = endpoint({
  path: "/authorize-channel",
  params: z.object({
    channelName: z.custom<ChannelName>((name) => typeof name === "string"),
    clientId: textual(z.string().min(1).max(100)),
    socketId: z.string().max(100),
  }),
  handle(backend, { channelName, clientId, socketId }, { person }) {
    const { userId, picture, color } = person;
    const subject = subjectOf(channelName);
    // A channel name without a subject is refused, except "global", which is open to everyone who
    // reaches this endpoint.
    const isAllowed = subject ? rightsOn(backend, subject, userId) !== undefined : channelName === "global";
    if (!isAllowed) throw forbidden("This channel is not open to you.");
    // Other channels need no member data, so the signature covers an empty string in its place,
    // the same default that holderOf ends up with.
    if (subject?.[0] !== "presence-manager") return { auth: authText(backend, userId, socketId, channelName) };
    const editorId = actingEditor(backend, getDocument(backend, documentIdOf(subject) ?? "").workspaceId, person);
    const member: PresenceMember = { clientId, userId, editorId, displayName: displayName(person), picture, color };
    // The signature covers this exact string, so it is made once and sent as it is; the same data
    // with its keys in another order would not match.
    const channel_data = JSON.stringify({ user_id: clientId, user_info: member });
    return { auth: authText(backend, userId, socketId, channelName, channel_data), channel_data };
  },
});
