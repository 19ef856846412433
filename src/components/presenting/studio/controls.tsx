/*
 * Provides the controls of the presenter's views: arrows around a slide number, and a popover with
 * rows of switches. Position, settings and actions come in as props; the only state kept here is
 * whether the number is being typed. An editable number becomes an input on a click, and that
 * input looks up the slide and calls goToSlide itself, so it needs a PresenterProvider above it.
 * The arrows just call their callbacks.
 */
import { t } from "app/presenting/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { usePresenter } from "components/presenting/studio/navigation";
import { Popover, PopoverAnchoredPanel, PopoverButton } from "headless/popover";
import { clamp } from "lib/number";
import { type KeyboardEvent, useState } from "react";
import type { Children, View } from "views";

interface Count {
  /** From 1. */
  readonly current: number;
  readonly total: number;
}

/**
 * Used as a ref: React passes the element when it is mounted and null when it goes, hence the
 * optional calls. At module level it keeps its identity; an inline function would run on each
 * render and select the text again while somebody types.
 */
const selectText = (input: HTMLInputElement | null) => {
  input?.focus();
  input?.select();
};

const SlideNumberInput: View<Count & { onDone: () => void }> = ({ current, total, onDone }) => {
  const { slides, goToSlide } = usePresenter();

  function keyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key !== "Enter" && event.key !== "Escape") return;
    // Keeps Enter and Escape from views further out that react to them too.
    event.stopPropagation();
    // The input goes only with the next render, so its value can still be read below.
    onDone();
    // Typed numbers count from 1 and are held within the deck: with 12 slides, 0 leads to the
    // first and 99 to the last. parseInt stops at the first other sign, so "7 / 12" is read as 7.
    const slide = slides[clamp(Number.parseInt(event.currentTarget.value, 10), 1, total) - 1];
    // Escape takes the same way out, but goes nowhere.
    if (slide && event.key === "Enter") goToSlide(slide.id, "slide-number");
  }

  // The typed text lives in the element alone. Leaving the field ends the editing without a move,
  // so the text is dropped.
  return (
    <input
      ref={selectText}
      className="input studio-v2--nav-controls--input"
      inputMode="numeric"
      aria-label={t("speaker/go-to-slide")}
      placeholder={`${current} / ${total}`}
      defaultValue={current}
      onKeyDown={keyDown}
      onBlur={onDone}
    />
  );
};

const SlideNumber: View<Count & { editable?: boolean }> = ({ current, total, editable }) => {
  const [editing, setEditing] = useState(false);
  const count = (
    <>
      {current}
      <span className="studio-v2--nav-controls--count__total"> / {total}</span>
    </>
  );
  // Comes before the check of `editing`: a number that stops being editable turns back into plain
  // text even while somebody types.
  if (!editable) return <span className="studio-v2--nav-controls--count">{count}</span>;
  // Mounted anew for each editing, so that it starts with the number of the slide shown now.
  if (editing) return <SlideNumberInput current={current} total={total} onDone={() => setEditing(false)} />;
  return (
    <button
      type="button"
      className="studio-v2--nav-controls--count editable"
      title={t("speaker/go-to-slide")}
      onClick={() => setEditing(true)}
    >
      {count}
    </button>
  );
};

interface NavProps extends Count {
  readonly onPrevious: () => void;
  readonly onNext: () => void;
  /** There is no way back, or on; on the first and on the last slide. */
  readonly atStart?: boolean;
  readonly atEnd?: boolean;
  /** Without the arrow back. */
  readonly onlyAhead?: boolean;
  /**
   * Concerns a disabled arrow only; one that can be clicked keeps its tooltip.
   */
  readonly hideTooltipsWhenDisabled?: boolean;
  /** The number can be typed. */
  readonly editable?: boolean;
}

export const NavControls: View<NavProps> = (props) => {
  const { onPrevious, onNext, onlyAhead, hideTooltipsWhenDisabled, current, total, editable } = props;
  // Without these props the ends follow from the count: for slide 1 of 1 both arrows are disabled.
  // The defaults replace only undefined, so an explicit false keeps an arrow usable on the last
  // slide.
  const { atStart = current <= 1, atEnd = current >= total } = props;
  // `way` chooses the texts and the icon. `key` is just the sign in the tooltip; the key itself is
  // not handled here.
  const arrow = (way: "previous" | "next", key: string, disabled: boolean, onClick: () => void) => (
    <Tooltip
      label={t(`player/${way}`)}
      shortcut={key}
      theme="studio"
      placement="top"
      disabled={hideTooltipsWhenDisabled && disabled}
    >
      <IconButton
        name={`arrow-${way}-medium-filled-player`}
        size="big"
        className="large"
        aria-label={t(`player/${way}`)}
        disabled={disabled}
        onClick={onClick}
      />
    </Tooltip>
  );
  return (
    <div className="studio-v2--nav-controls" data-test-id="studio--nav-controls">
      {!onlyAhead && arrow("previous", "←", atStart, onPrevious)}
      <SlideNumber current={current} total={total} editable={editable} />
      {arrow("next", "→", atEnd, onNext)}
    </div>
  );
};

/**
 * Popover owns the open state: it gets the two callbacks and hands back `isOpen`, which marks the
 * button as selected.
 */
export const SettingsPopover: View<{ onOpened?: () => void; onClosed?: () => void; children: Children }> = ({
  children,
  ...callbacks
}) => (
  <Popover {...callbacks} className="studio-v2--settings-button">
    {({ isOpen }) => (
      <>
        <PopoverButton
          as={Button}
          className={["transparent has-icon", isOpen && "selected"]}
          testId="speaker-view-v2--settings--toggle-button"
        >
          <SvgIcon name="view-settings-default" />
          {t("speaker/view")}
        </PopoverButton>
        <PopoverAnchoredPanel
          unmount
          position="top-left"
          delta={[4, 0]}
          className="popover studio-v2--settings--popover drop-in-animation reverse"
          testId="speaker-view-v2--settings--popover"
        >
          {children}
        </PopoverAnchoredPanel>
      </>
    )}
  </Popover>
);

interface RowProps {
  /**
   * Ties the title to its switch, so that a click on the title toggles it; it must be unique in
   * the document.
   */
  readonly id: string;
  readonly title: string;
  readonly icon: IconName;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly testId?: string;
}

/**
 * The row keeps no state: its owner has to answer `onChange` with a new `checked`.
 */
export const SettingsRow: View<RowProps> = ({ id, title, icon, testId, ...toggle }) => (
  <div className="studio-v2--settings--row" data-test-id={testId}>
    <label className="studio-v2--settings--label" htmlFor={id}>
      <SvgIcon name={icon} />
      {title}
    </label>
    <Checkbox {...toggle} id={id} name={id} switch />
  </div>
);
