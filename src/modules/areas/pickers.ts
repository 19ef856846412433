// The pickers for shapes, stickers, tables and embeds.
import "app/editor/pickers/fx";
import { StickerPickerModal } from "components/editor/insert-popovers/stickers";
import { registerView } from "components/frame/registered-views/views";

registerView("sticker-picker", StickerPickerModal);
