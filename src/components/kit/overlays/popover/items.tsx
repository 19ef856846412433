import { Checkbox } from "components/kit/controls/checkbox/views";
import { attributes, classes } from "headless/attributes";
import { useId } from "react";
import type { Attributes, Children, View } from "views";
import "./items.css";

interface ItemParts {
  readonly icon?: Children;
  readonly title?: Children;
  readonly rightContent?: Children;
  /** Marks the chosen one. */
  readonly highlight?: boolean;
  /** The browser's own hover text. */
  readonly hint?: string;
}

type ItemProps<Node extends Element> = Omit<Attributes<Node>, "title"> & ItemParts;

/** A row's content and the attributes of its element. */
function row<Node extends Element, Rest>(props: ItemProps<Node> & Rest, className: string) {
  const { icon, title, rightContent, highlight, hint, disabled, children, ...rest } = props;
  const text = title ?? children;
  return {
    ...attributes(rest, className, highlight && "highlight"),
    "aria-disabled": disabled || undefined,
    children: (
      <>
        {icon && <div className="popover-item-left">{icon}</div>}
        {text !== undefined && (
          <div className={classes("popover-item-text", disabled && "popover-item-disabled")} title={hint}>
            {text}
          </div>
        )}
        {rightContent && <div className="popover-item-right">{rightContent}</div>}
      </>
    ),
  };
}

/** Row of a menu. Class action-delete: it destroys something. A disabled one still gets its clicks, so it can say why. */
export const Item: View<ItemProps<HTMLButtonElement>> = (props) => (
  <button
    type="button"
    aria-current={(props.highlight && !props.role) || undefined}
    {...row<HTMLButtonElement, {}>(props, "popover-item")}
  />
);

export const LinkItem: View<ItemProps<HTMLAnchorElement> & { href: string; target?: "_blank"; download?: string }> = (
  props,
) => <a rel={props.target && "noreferrer noopener"} {...row<HTMLAnchorElement, {}>(props, "popover-item")} />;

/** The parts of a row without the button. */
export const ItemInner: View<ItemProps<HTMLDivElement>> = (props) => (
  <div {...row<HTMLDivElement, {}>(props, "popover-item-inner")} />
);

/** The whole row toggles. */
export const CheckboxItem: View<{
  title: Children;
  checked: boolean;
  onChange: (checked: boolean) => void;
  id?: string;
  testId?: string;
}> = ({ title, id, ...checkbox }) => {
  const ownId = useId();
  return (
    <label className="popover-item" htmlFor={id ?? ownId}>
      <div className="popover-item-text">{title}</div>
      <Checkbox id={id ?? ownId} {...checkbox} />
    </label>
  );
};

/** Title line of a menu. */
export const Header: View<{ title: Children }> = ({ title }) => <div className="popover-title">{title}</div>;
