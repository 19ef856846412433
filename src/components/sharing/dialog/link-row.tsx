/*
 * Draws one external link as a row: a switch with its title on top, and below it the address with
 * copy button, access code and menu. The row itself changes nothing about the link; switching,
 * copying and opening the visits go to the parent's callbacks. `AccessCode` keeps the one piece of
 * visible state, whether the code can be read, and both the field's focus and the eye button drive
 * it.
 */
import { displayUrl } from "api/rules/routes";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { InfoHint } from "components/sharing/dialog/pieces";
import { compactNumber } from "components/sharing/format";
import { t } from "components/sharing/texts";
import { useEffect, useId, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** It is no password of the person's, which their password manager should learn or fill in. */
export const notForPasswordManagers = { autoComplete: "off", "data-1p-ignore": true, "data-lpignore": true } as const;

/**
 * Masks the code by the input's type alone; the value is in the field either way.
 */
const AccessCode: View<{ code: string }> = ({ code }) => {
  const [isShown, setShown] = useState(false);
  function toggle(): void {
    // Counted only when the button reveals the code. Focusing the field reveals it too, but
    // without an event.
    if (!isShown) dispatch(["analytics/track-event", "managed-link/access-code-revealed"]);
    setShown(!isShown);
  }
  return (
    <div className="share-link-field share-link-code">
      <input
        readOnly
        type={isShown ? "text" : "password"}
        value={code}
        aria-label={t("links/code")}
        data-test-id="access-code-input"
        {...notForPasswordManagers}
        onFocus={({ target }) => {
          // Focus shows and selects the code, ready to be copied, and leaving the field masks it.
          // When the field has the focus and the eye is clicked, the focus stays where it is and
          // `toggle` masks the code.
          setShown(true);
          target.select();
        }}
        onBlur={() => setShown(false)}
      />
      <IconButton
        name={isShown ? "hidden-eye" : "eye"}
        className="small"
        testId="show-managed-link-access-code"
        aria-label={t(isShown ? "links/hide-code" : "links/show-code")}
        // The field would mask the code on losing the focus, and the click show it again.
        onMouseDown={(event) => event.preventDefault()}
        onClick={toggle}
      />
    </div>
  );
};

interface RowProps {
  /**
   * Goes into the test ids only; what sets the two kinds apart in behaviour comes through the
   * other props.
   */
  readonly kind: "managed" | "public";
  readonly title: string;
  readonly info?: string;
  /**
   * State of the switch. It doesn't hide the address: that depends on `url`, so a link can be off
   * and still show where it leads.
   */
  readonly enabled: boolean;
  /** Absent: the person may not. */
  readonly onToggle?: (enabled: boolean) => void;
  /** Absent: not shown. */
  readonly url?: string;
  /**
   * Copying is up to the parent, which has the full address; the field shows a form of it made for
   * display.
   */
  readonly onCopy: () => void;
  /**
   * The button shows a shortened number, its label for screen readers the whole count.
   */
  readonly views: number;
  readonly onViewsClick: () => void;
  readonly advancedTracking?: boolean;
  /**
   * Absent: no code field. It is drawn beside the address, so without `url` it doesn't appear
   * either.
   */
  readonly accessCode?: string;
  /**
   * Sits next to the address as well, and is not shown without `url`.
   */
  readonly menu?: Children;
  readonly testId?: string;
  /** It has just been made, and may lie below those that fit. */
  readonly isNew?: boolean;
}

/** A link for people without an account: switch, address, visits. */
export const ExternalLinkRow: View<RowProps> = (props) => {
  const { kind, title, info, enabled, onToggle, url, views, accessCode, isNew } = props;
  // Ties the label to its switch. Several rows stand in one dialog, so a fixed id would make
  // labels point at the wrong one.
  const id = useId();
  // Without analytics the count disappears along with the button that opens the visits.
  const showsViews = useSub("presentation-analytics/available");
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // "nearest" scrolls as little as possible, and not at all when the row can be seen already. In
    // an effect the element is there, which it isn't yet during the first render.
    if (isNew) row.current?.scrollIntoView({ block: "nearest" });
  }, [isNew]);
  return (
    <div ref={row} className="external-link-wrapper" data-test-id={props.testId}>
      <div className="external-link-head">
        <Checkbox
          id={id}
          switch
          className="external-link-checkbox"
          testId={`${kind}-link-checkbox`}
          checked={enabled}
          disabled={!onToggle}
          onChange={onToggle}
        />
        <label htmlFor={id} className="invitee-name truncate" title={title}>
          {title}
        </label>
        {props.advancedTracking && (
          <span className="external-link-engagement-badge">
            <SvgIcon name="metrics" size="small" />
            {t("links/tracked")}
          </span>
        )}
        {info && <InfoHint text={info} />}
        {showsViews && (
          <Button
            className="small transparent has-icon analytics-managed-link-views-button"
            aria-label={t("links/visits", { count: views })}
            onClick={props.onViewsClick}
          >
            <SvgIcon name="analytics" size="small" />
            {compactNumber(views)}
          </Button>
        )}
      </div>
      {url && (
        <div className="share-link-url">
          <div className="share-link-field">
            <input
              readOnly
              value={displayUrl(url)}
              aria-label={t("links/address", { name: title })}
              onClick={({ currentTarget }) => currentTarget.select()}
            />
            <Tooltip label={t("share/copy-link")}>
              <IconButton
                name="copy-clipboard"
                className="small"
                testId={`${kind}-link-copy-button`}
                aria-label={t("share/copy-link")}
                onClick={props.onCopy}
              />
            </Tooltip>
          </div>
          {accessCode !== undefined && <AccessCode code={accessCode} />}
          {props.menu}
        </div>
      )}
    </div>
  );
};
