/** The browser loads no scheme of ours. No server anywhere can have this name; the host answers it itself. */
export const ORIGIN = "https://app.ostrel.localhost";
