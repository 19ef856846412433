import { avatarColor, initials } from "components/avatar/core";
import { attributes, hasClass } from "headless/attributes";
import { createElement, useState } from "react";
import type { Attributes, View } from "views";
import "./styles.css";

interface AvatarProps extends Attributes {
  readonly name: string;
  readonly picture?: string;
  readonly color?: string;
  /** Gives the colour when there is none. */
  readonly id?: string;
}

/**
 * A person or workspace: the picture, else the initial on a colour. Class words: tinier, tiny, small, big, large,
 * squared, bordered; they choose the size of the picture too. With onClick it is a button.
 */
export const Avatar: View<AvatarProps> = ({ name, picture, color, id, style, children, ...rest }) => {
  const [broken, setBroken] = useState<string>();
  const letters = initials(name);
  return createElement(
    rest.onClick ? "button" : "span",
    {
      ...(rest.onClick ? { type: "button" } : { role: "img" }),
      "aria-label": name,
      ...attributes(rest, "img-circle avatar", rest.onClick && "jump"),
      style: { color: color ?? avatarColor(id ?? name), ...style },
    },
    <span className="avatar-initials">{hasClass(rest.className, "large") ? letters : [...letters][0]}</span>,
    picture && picture !== broken && <img src={picture} alt="" draggable={false} onError={() => setBroken(picture)} />,
    children,
  );
};
