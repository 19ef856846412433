const words = (list: string) => list.trim().split(/\s+/);

/** Keys that end in "?" on the wire. */
export const FLAGS: ReadonlySet<string> = new Set(
  words(`
    autoResize removeBackground lockProportions chromeless borders header alternateRows smooth showDots doughnut
    piePercentages showValueLabels showCategoryLabels showLegend showScaleLabels showScaleAxis showScaleTicks showGrid
    dashedGrid showCategoryAxis showCategoryTicks showSlideNumber template synthetic scaleWithHeight scaleWithWidth
    enabled initial uncheckedEdit clipToOutline
    newUser more full withMeta withPermissions public you owner invited canary optIn connected showLogo
    slackNotifications autoSubscriptions allowsShareEmails allowsAssignmentEmails allowsCommentEmails`),
);

/** What the strings at a key are on the wire. "id": a UUID value, or a keyword when it is no UUID. */
export type StringForm = "keyword" | "uuid" | "id" | "text";

const KEYS_BY_FORM: Readonly<Record<StringForm, string>> = {
  keyword: `
    op kind type textStyle textAlign verticalAlign whiteSpace shapeType preset arrowHead markerStart markerEnd
    strokeStyle chartType formats.style labelPositioning categoryLabelMode scalePosition lineLabelPlacement labelStroke
    labelStacking labelOverflow labelPosition labelSegmentStroke labelColor headerPosition status visibility
    layout.group palette mediaKind mediaSource slideType
    access privilege memberRole entryType documentType itemKind spaceKind interval timeframe integration`,
  uuid: `
    id entity documentId slides children clips backgroundImage slideId assignee editorId templateId workspaceStyleId
    sourceAssetId sourceIds decorative headers footer groups
    userId workspaceId targetEditorId granteeEditorId folderId parent itemId memberId ownerId visitorId jobId linkId
    shareLinkId shareId invitationId`,
  id: "theme theme.id objectId keyspace targetKeyspace",
  text: `
    thumbnails.type link.slideId sourceMeta.id playbackId assetId uploadId mediaId meta.type meta.editorId clientId
    permissions`,
};

const ANYWHERE = "";

/** By key, and then by the key of the map around it: "a.b" is b inside a. */
const formsByKey = new Map<string, Map<string, StringForm>>();
for (const [form, keys] of Object.entries(KEYS_BY_FORM)) {
  for (const path of words(keys)) {
    const [key = "", holder = ANYWHERE] = path.split(".").reverse();
    formsByKey.set(key, new Map(formsByKey.get(key)).set(holder, form as StringForm));
  }
}

export function stringForm(key: string, holder: string): StringForm | undefined {
  const forms = formsByKey.get(key);
  return forms && (forms.get(holder) ?? forms.get(ANYWHERE));
}

/** Everything inside is text. */
export const TEXT_ONLY = "customAttributes";

/** Maps whose keys are names of their own, not attributes: keywords spelled as they are. */
export const MAPS_BY_NAME: ReadonlySet<string> = new Set(["styles", "objects"]);

/** "2,3" is [2 3]. */
export const MAP_BY_ADDRESS = "cellStyles";

/** The keys of an op that follow the tables for the op's attribute. */
export const OP_VALUES: ReadonlySet<string> = new Set(["value", "oldValue", "anchors"]);

/** Where nil is `null`; everywhere else it is nothing. */
export const NULLABLE: ReadonlySet<string> = new Set(
  words(`
    cells categoryMeta mobile-app-store-url mobile-app-store-review-url datadog_rum_client_token
    datadog_rum_application_id`),
);
