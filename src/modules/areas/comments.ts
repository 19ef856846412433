// Comments and reactions, without the panel and its editor.
import "app/collaboration/comments/fx";
import "app/collaboration/comments/subs";
import "app/collaboration/users/subs";
import { followUnsentTexts } from "app/collaboration/comments/unsent";

followUnsentTexts();
