/** The form that people see: without the build's own suffix, "1.4.0+a1b2c3" is "1.4.0". */
export function displayVersion(version: string): string {
  return version.replace(/\+.*$/, "");
}
