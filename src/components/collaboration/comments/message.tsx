/*
 * Turns the HTML of a comment into React elements. `Message` sanitizes and parses it, then
 * `drawNode` walks the resulting tree and rebuilds it node by node, so the string itself is never
 * set as markup. Elements that carry an editor id become `Mention` views, which look up the person
 * and so follow a change of name without the message being parsed again.
 */
import type { Html } from "api/ids";
import { sanitizeMessage } from "api/rules/comments";
import { nameOf, type Person } from "app/collaboration/users/core";
import { Avatar } from "components/kit/display/avatar/views";
import { Popover } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { EditorId } from "model/types";
import { createElement, useMemo } from "react";
import { useSub } from "store/views";
import type { Children, View } from "views";

const PersonCard: View<{ person: Person }> = ({ person }) => (
  <div className="mention-tooltip">
    <Avatar name={nameOf(person) ?? ""} picture={person.picture} color={person.color} aria-hidden />
    <div>
      <b className={classes(person.retired && "retired")}>{nameOf(person)}</b>
      {person.name && <p>{person.email}</p>}
    </div>
  </div>
);

/** Shows the name that the person has now, whatever the writer put there. */
const Mention: View<{ editorId: EditorId; text: string }> = ({ editorId, text }) => {
  // As long as no person is found, the popover stays disabled.
  const person = useSub("users/by-editor-id", editorId);
  const name = nameOf(person);
  return (
    <Popover placement="top" disabled={!person} content={person && <PersonCard person={person} />}>
      <span className="mention" data-editor-id={editorId}>
        {name ? `@${name}` : text}
      </span>
    </Popover>
  );
};

function drawNode(node: ChildNode, key: number): Children {
  // Text nodes end the walk here as plain strings.
  if (!(node instanceof HTMLElement)) return node.textContent;
  const { editorId } = node.dataset;
  // What stands inside a mention is not walked; only its text is kept, for want of a name.
  if (editorId) return <Mention key={key} editorId={editorId} text={node.textContent} />;
  // False for anything but a link, and spreading false adds nothing. Attributes other than these
  // three are dropped, whatever the element.
  const link = node instanceof HTMLAnchorElement && {
    href: node.getAttribute("href"),
    target: node.target,
    rel: node.rel,
  };
  // Children are spread as separate arguments, so a `br` gets none. An empty array would count as
  // children, which React refuses for such elements. `map` passes each node's position, which
  // becomes its key.
  return createElement(node.localName, { key, ...link }, ...[...node.childNodes].map(drawNode));
}

export const Message: View<{ message: Html }> = ({ message }) => {
  // Parsed again only when the message changes.
  const content = useMemo(() => {
    const { body } = new DOMParser().parseFromString(`<body>${sanitizeMessage(message)}`, "text/html");
    return [...body.childNodes].map(drawNode);
  }, [message]);
  return <div className="comment-message">{content}</div>;
};
