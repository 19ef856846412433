/*
 * Lists the spreadsheets that a Google token can reach and opens the one clicked. The token and
 * the import target both come from the props of the modal, and the target is passed on with the
 * file so that the data ends up in the right chart.
 */
import type { ImportTarget } from "app/data/chart/data-import";
import { listSpreadsheets, openSpreadsheet } from "app/data/sources/google-sheets";
import { t } from "app/data/sources/texts";
import { Failed } from "components/data/chart-popover/pieces";
import { Hero } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useAnswer } from "components/kit/hooks/answer";
import { SvgIcon } from "components/kit/icon/views";
import { Category, PickerTiles } from "components/kit/layout/picker/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useCallback } from "react";
import type { View } from "views";

const Spreadsheets: View<ImportTarget & { token: string }> = ({ token, ...target }) => {
  // The function changes with the token alone, so other renders do not hand useAnswer a new
  // request.
  const { answer: files, failed, retry } = useAnswer(useCallback(() => listSpreadsheets(token), [token]));
  if (failed) return <Failed onRetry={retry} />;
  if (!files) return <LoadingView />;
  // An empty array is truthy and passes the loading test above, so it needs a case of its own.
  if (files.length === 0) return <Hero title={t("sources/no-spreadsheets")} />;
  return (
    <PickerTiles>
      {files.map((file) => (
        <Category
          key={file.id}
          label={file.name}
          icon={<SvgIcon name="google-sheets" />}
          selected={false}
          onClick={() => void openSpreadsheet(token, file, target)}
        />
      ))}
    </PickerTiles>
  );
};

export const SpreadsheetPickerModal: View = () => {
  // Without props there is no token, so the list is not mounted and nothing is fetched.
  const props = useModalProps("google/picker");
  return (
    <Modal
      id="google/picker"
      title={t("sources/google-sheets-button")}
      width={480}
      height={360}
      className="picker-modal"
    >
      {props && <Spreadsheets {...props} />}
    </Modal>
  );
};
