/*
 * Shows who made a template, as a link around given children and as an avatar. The link opens the
 * creator's public page in a new tab, with the username percent-encoded into the path. Without a
 * username the children sit in a plain span that keeps the test id but drops the class name.
 */
import type { Creator } from "app/templates/core";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { t } from "components/templates/texts";
import { entry } from "lib/config";
import type { Attributes, View } from "views";

/** To their public page, where they have one. */
export const CreatorLink: View<Pick<Attributes, "className" | "testId" | "children"> & { creator: Creator }> = ({
  creator: { name, username },
  children,
  ...rest
}) =>
  username ? (
    <Link
      {...rest}
      href={`${entry("base_platform_app_url")}/u/${encodeURIComponent(username)}`}
      target="_blank"
      title={t("template/creator", { name })}
    >
      {children}
    </Link>
  ) : (
    <span data-test-id={rest.testId}>{children}</span>
  );

/**
 * Hidden from screen readers, so the name has to stand as text beside it.
 */
export const CreatorAvatar: View<{ creator: Creator; size: "small" | "big" }> = ({ creator, size }) => (
  <Avatar className={size} name={creator.name} picture={creator.picture} id={creator.userId} aria-hidden />
);
