import { avatarColor, initials } from "components/kit/display/avatar/core";
import { attributes, hasClass } from "headless/attributes";
import { cssValue } from "lib/css";
import { desktopAssetUrl } from "lib/media";
import { assetUrl, type ImagePreset } from "lib/media/image-cdn";
import { createElement, useState } from "react";
import type { Attributes, ClassName, View } from "views";
import "./styles.css";

interface AvatarProps extends Attributes {
  readonly name: string;
  readonly picture?: string;
  readonly color?: string;
  /** Gives the colour when there is none. */
  readonly id?: string;
}

function presetFor(className: ClassName | undefined): ImagePreset {
  if (hasClass(className, "large")) return "avatar-large";
  return hasClass(className, "big") ? "avatar-big" : "avatar-small";
}

/**
 * A person or workspace: the picture, else the initial on a colour. Class words: tinier, tiny, small, big, large,
 * squared, bordered; they choose the size of the picture too. With onClick it is a button.
 */
export const Avatar: View<AvatarProps> = ({ name, picture, color, id, style, children, ...rest }) => {
  const [broken, setBroken] = useState<string>();
  const letters = initials(name);
  const sized = picture && picture !== broken && assetUrl(picture, presetFor(rest.className));
  return createElement(
    rest.onClick ? "button" : "span",
    {
      ...(rest.onClick ? { type: "button" } : { role: "img" }),
      "aria-label": name,
      ...attributes(rest, "img-circle avatar", rest.onClick && "jump"),
      style: { color: cssValue("color", color) ?? avatarColor(id ?? name), ...style },
    },
    <span className="avatar-initials">{hasClass(rest.className, "large") ? letters : [...letters][0]}</span>,
    sized && (
      <img
        src={desktopAssetUrl(sized, "avatars")}
        data-network-src={sized}
        alt=""
        draggable={false}
        onError={() => setBroken(picture)}
      />
    ),
    children,
  );
};
