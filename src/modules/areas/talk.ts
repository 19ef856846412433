// Presenting and reading for people who are signed in: the presenting page, the speaker view and the reader.
import "modules/areas/comments";
import "modules/areas/filing";
import "modules/areas/presenting";
import "app/presenting/multipresenter";
import "app/presenting/speaker-view/settings";
import "components/kit/icon/further-drawings";
import "components/presenting/routes";
import "app/sharing/subs";
import "app/sharing/presentation-analytics/tracking";
