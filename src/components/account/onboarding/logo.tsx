/*
 * Keeps the form of a new workspace and shows its logo with a menu to change it. The hook lays the
 * person's changes over the current suggestion, and the page hands the result to the logo view,
 * whose menu reports changes back through the same setter. The logo is a brand picture, a picked
 * file or the name's initials, and `logoType` decides which of them is shown.
 */
import { workspaceColor } from "api/rules/workspace";
import type { NewWorkspace } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { LogoPicture } from "components/account/onboarding/pictures";
import { IconButton } from "components/kit/controls/button/views";
import { initials } from "components/kit/display/avatar/core";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { acceptedMimeTypes } from "lib/media";
import { type ChangeEvent, useEffect, useRef, useState } from "react";
import type { View } from "views";
import "./logo.css";

type Logo = Pick<NewWorkspace, "logoType" | "logoFile">;

interface LogoProps {
  readonly workspace: NewWorkspace;
  readonly onChange: (logo: Logo) => void;
}

/** The form of a new workspace. Its name and logo follow the suggestion, which may come late, until the person changes them. */
export function useNewWorkspace(workspaceName: string, brandLogo: string | undefined) {
  // Holds only the fields that the person has changed. A suggestion must not be copied in here, or
  // later suggestions would have no effect.
  const [chosen, setChosen] = useState<Partial<NewWorkspace>>({});
  // The spread comes last so that changes win. If "Acme" is suggested and the person types "Lab",
  // the name stays "Lab" while the logo still follows the brand. A name that has been emptied
  // stays empty too, because the key is present.
  const workspace: NewWorkspace = { workspaceName, brandLogo, logoType: brandLogo ? "brand" : "initials", ...chosen };
  // Merges into the latest state, so two changes made before the next render are both kept.
  return [workspace, (changes: Partial<NewWorkspace>) => setChosen((before) => ({ ...before, ...changes }))] as const;
}

/**
 * An object URL keeps its file in memory until it is revoked, so it is tied to the effect: a new
 * file or an unmount releases the old one. `made` is held by the closure, so each cleanup revokes
 * its own URL.
 */
function useFileUrl(file: File | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    if (!file) return;
    const made = URL.createObjectURL(file);
    setUrl(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return url;
}

/** With the menu that changes it. */
export const WorkspaceLogo: View<LogoProps> = ({ workspace, onChange }) => {
  const fileUrl = useFileUrl(workspace.logoFile);
  // Undefined for initials, and also for a new file until the effect has made its URL; the view
  // then falls back to letters on the workspace's colour.
  const picture = { brand: workspace.brandLogo, file: fileUrl, initials: undefined }[workspace.logoType];
  return (
    <div className="new-workspace-stage">
      <LogoPicture />
      <div className="new-workspace-logo-container">
        <div
          className="new-workspace-logo"
          style={picture ? undefined : { backgroundColor: workspaceColor(workspace.workspaceName) }}
          aria-hidden="true"
        >
          {picture ? <img src={picture} alt="" /> : initials(workspace.workspaceName)}
        </div>
        <LogoPicker workspace={workspace} onChange={onChange} />
      </div>
    </div>
  );
};

const LogoPicker: View<LogoProps> = ({ workspace: { logoType, logoFile, brandLogo }, onChange }) => {
  // The input stands outside the popover, so it is still mounted when the menu closes on the click
  // that opens the file dialog.
  const input = useRef<HTMLInputElement>(null);
  // From a brand picture or a file the way leads to the initials, and from the initials to the
  // brand. The menu item is hidden when the initials are shown and no brand logo exists, so a
  // missing picture is not offered.
  const other = logoType === "initials" ? "brand" : "initials";

  function pick(event: ChangeEvent<HTMLInputElement>): void {
    event.preventDefault();
    event.stopPropagation();
    // Must be read before the reset below, which empties the file list. Without a file nothing is
    // reported and the logo stays.
    const file = event.target.files?.[0];
    // So that the same file can be picked again after a switch to the initials.
    event.target.value = "";
    if (file) onChange({ logoType: "file", logoFile: file });
  }

  return (
    <div className="new-workspace-logo-picker">
      <input
        ref={input}
        id="upload-image"
        type="file"
        hidden
        accept={acceptedMimeTypes.image.join(",")}
        onChange={pick}
      />
      <NamedPopover
        name="workspace-logo"
        align="center"
        closeOnClick
        targetClassName="title-bar-headline-icon"
        trigger={() => <IconButton name="edit" aria-label={t("onboarding/logo-edit")} />}
        content={
          <>
            <Item
              icon={<SvgIcon name="image" />}
              title={t("onboarding/logo-upload")}
              onClick={() => input.current?.click()}
            />
            {(logoType === "file" || brandLogo) && (
              <Item
                icon={<SvgIcon name="arrow-reset-default" />}
                title={t(`onboarding/logo-${other}`)}
                onClick={() => onChange({ logoType: other, logoFile })}
              />
            )}
          </>
        }
      />
    </div>
  );
};
