/** What the web server answers beside endpoints and assets. `frame`: other sites may show it in a frame. */
export interface Pages {
  /** The application; every path below "/app". Holds the markers HEAD CONTENT and PRELOAD DATA */
  "/app/*": { frame: false };
  /** Files beside the page, `dist` being the build's id */
  "/static/app/:dist/*": { frame: true };
  /** One export job's document with its preload data; only for the printing browser */
  "/export/:token": { frame: false };
  /** The public player of "/app/public/player/:documentId", for the embed code */
  "/embed/:documentId": { frame: true };
  /** A managed link: "not available", access code, consent, then the public player with ?visit=. The name made safe, a hyphen, the slug; only the slug is looked up */
  "/link/:nameAndSlug": { frame: false };
  /** Hands Google's code and state to the application's route "google-import-auth-code" */
  "/import-google-data": { frame: false };
  /** A person's profile, "publish" and "new" below it */
  "/u/*": { frame: false };
  /** Help articles, terms, privacy, notices, status, downloads: one short page each, by the names in the configuration */
  "/help/*": { frame: false };
  /** Style sheet with @font-face rules for ?family=Open+Sans:400,700 */
  "/fonts/css": { frame: true };
  /** Metadata of a hosted video, a fixture */
  "/jwplayer/v2/media/:mediaId": { frame: true };
  /** Google's consent, token, Sheets and Analytics addresses, with fixed data */
  "/google/*": { frame: false };
  /** Consent of Slack and of the Analytics integration: grant or refuse */
  "/consent/:integration": { frame: false };
  /** {"name"} for ids 2 to 7, where 7 fails */
  "/api/planets/:id/": { frame: false };
  /** A slide as a picture, for notifications; signed */
  "/slide-preview/:documentId/:slideId": { frame: false };
  "/outbox": { frame: false };
}
