/*
 * Shows a button that opens the browser's file dialog by clicking a hidden file input. What is
 * chosen comes back through that input's change event, which, like the scripted click, is stopped
 * here so that handlers further out don't take it for their own.
 */
import { Button } from "components/kit/controls/button/views";
import { type ChangeEvent, useRef } from "react";
import type { Attributes, View } from "views";

interface FileInputButtonProps extends Omit<Attributes<HTMLButtonElement>, "onClick"> {
  /** As the file input takes it: ".pptx" */
  readonly accept: string;
  readonly multiple?: boolean;
  readonly onFiles: (files: readonly File[]) => void;
  readonly inputTestId?: string;
}

export const FileInputButton: View<FileInputButtonProps> = ({ accept, multiple, onFiles, inputTestId, ...button }) => {
  const input = useRef<HTMLInputElement>(null);

  function chosen(event: ChangeEvent<HTMLInputElement>): void {
    event.preventDefault();
    event.stopPropagation();
    // Copied before the reset below, which empties the input's own list.
    const files = [...(event.target.files ?? [])];
    // So that the same file can be chosen again, after a failed upload for one.
    event.target.value = "";
    // Hence onFiles can count on at least one file.
    if (files.length > 0) onFiles(files);
  }

  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        multiple={multiple}
        data-test-id={inputTestId}
        onClick={(event) => event.stopPropagation()}
        onChange={chosen}
      />
      <Button {...button} onClick={() => input.current?.click()} />
    </>
  );
};
