/*
 * Offers two single-choice fields built on one popover shell. Neither stores the choice: the
 * caller passes the selected value in, and a click reports the option through a callback. Select
 * groups and draws its options itself, while SearchableSelect puts a List into the popover and
 * wraps its click handler. Chooser shows the label in a default button unless the caller brings a
 * trigger.
 */
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { groupItems } from "components/kit/controls/list/core";
import { List, type ListProps } from "components/kit/controls/list/list";
import { SvgIcon } from "components/kit/icon/views";
import { Header, Item, NamedPopover, type NamedPopoverProps } from "components/kit/overlays/popover/views";
import { isEqual } from "lib/equal";
import { Fragment } from "react";
import { dispatch } from "store/events";
import type { Children, ClassName, Style, View } from "views";

interface Trigger extends Omit<NamedPopoverProps, "trigger" | "content"> {
  /** A full-width button with the chosen label and an arrow. */
  readonly trigger?: NamedPopoverProps["trigger"];
  /** Of that button: big, tiny, fixed ... */
  readonly triggerClassName?: ClassName;
  readonly triggerTestId?: string;
}

const Chooser: View<Trigger & { label: Children; labelStyle?: Style; content: Children }> = (props) => {
  const { trigger, triggerClassName, triggerTestId, label, labelStyle, ...popover } = props;
  // The shortcut settings stand before the spread, so a caller can replace them; targetClassName
  // and trigger stand after it, so the merged classes and the button chosen here win. An empty
  // label gives the button a spoken name instead, as it would otherwise have none.
  return (
    <NamedPopover
      overrideShortcuts="*"
      overrideShortcutsExceptions="mod+k mod+e"
      {...popover}
      targetClassName={[!trigger && "select-target", popover.targetClassName].flat()}
      trigger={
        trigger ?? (
          <Button
            className={["full select", triggerClassName].flat()}
            testId={triggerTestId}
            style={labelStyle}
            disabled={popover.disabled}
            aria-label={label ? undefined : t("kit/choose-value")}
          >
            <span className="select-label">{label}</span>
            <SvgIcon name="arrow-down-small" />
          </Button>
        )
      }
    />
  );
};

interface SelectProps<Option> extends Trigger {
  readonly options: readonly Option[];
  /**
   * NoInfer makes TypeScript take Option from the other props, so a selected value of a wrong type
   * is an error and doesn't widen Option.
   */
  readonly selected?: NoInfer<Option>;
  /** For the option chosen already, too. */
  readonly onChange: (option: Option) => void;
  /** The option itself when it is a text or a number; options with the same id are the same one */
  readonly id?: (option: Option) => string;
  readonly label?: (option: Option, place: "list" | "trigger") => Children;
  readonly optionProps?: (option: Option) => {
    readonly className?: ClassName;
    readonly style?: Style;
    /**
     * Goes to the row as its hint; the row's own title comes from label.
     */
    readonly title?: string;
    readonly disabled?: boolean;
    readonly testId?: string;
  };
  readonly section?: (option: Option) => string | undefined;
  readonly header?: Children;
}

const asText = (option: unknown) => String(option);

/** One of several, in a popover. */
export function Select<Option>(props: SelectProps<Option>) {
  const { options, selected, onChange, id, label = asText, optionProps, section, header, ...chooser } = props;
  // An undefined selected means that nothing is chosen, so undefined can't serve as an option.
  // With id, two separate objects count as the same when their ids match.
  const isChosen = (option: Option) =>
    selected !== undefined && (id ? id(option) === id(selected) : isEqual(option, selected));

  // The position counts within one group, which is enough for a key because each group has its own
  // listbox.
  function optionView(option: Option, position: number): Children {
    const { title, ...own } = optionProps?.(option) ?? {};
    // The caller's props are spread first, so they can't replace the role, the selection state or
    // the click handler.
    return (
      <Item
        key={position}
        {...own}
        role="option"
        aria-selected={isChosen(option)}
        highlight={isChosen(option)}
        title={label(option, "list")}
        hint={title}
        onClick={() => onChange(option)}
      />
    );
  }

  // The height and closeOnClick are defaults that the caller's props may override. A separator
  // precedes each group but the first, and the first too when there is a header: two groups get
  // one line without a header and two with it.
  return (
    <Chooser
      maxHeight={218}
      closeOnClick
      {...chooser}
      label={selected !== undefined && label(selected, "trigger")}
      labelStyle={selected === undefined ? undefined : optionProps?.(selected).style}
      content={
        <>
          {header}
          {groupItems(options, section).map(({ title, items }, index) => (
            <Fragment key={title ?? ""}>
              {(index > 0 || header) && <div className="popover-separator" />}
              {title && <Header title={title} />}
              <div role="listbox" aria-label={title ?? t("kit/options")}>
                {items.map(optionView)}
              </div>
            </Fragment>
          ))}
        </>
      }
    />
  );
}

/** A select whose popover holds a list with its search field. Choosing closes it. */
export function SearchableSelect<Item>({
  list,
  label,
  ...chooser
}: Trigger & { readonly list: ListProps<Item>; readonly label?: (item: Item) => Children }) {
  const { selected } = list;
  function choose(item: Item): void {
    // The close event goes out first, so it is sent even if the caller's handler throws.
    dispatch(["popover/close", chooser.name]);
    list.onClick?.(item);
  }
  // onClick follows the list's props so that choose replaces the caller's handler, which choose
  // then calls itself. Without label, the button shows the chosen item as the list draws it, but
  // never as the current row.
  return (
    <Chooser
      maxHeight={320}
      {...chooser}
      className={["holds-list", chooser.className].flat()}
      label={selected !== undefined && (label ? label(selected) : list.itemView(selected, { current: false }))}
      content={<List overrideShortcuts="*" overrideShortcutsExceptions="mod+k mod+e" {...list} onClick={choose} />}
    />
  );
}
