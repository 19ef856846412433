/*
 * Checks that addresses stored under an earlier port are treated like those at the present one,
 * for bases taken from the config.
 */
import { entry } from "lib/config";
import { desktopAssetUrl, mediaAddress, storedAssetId } from "lib/media";
import { assetUrl } from "lib/media/image-cdn";
import { expect, it } from "vitest";

const atOldPort = (url: string) => url.replace(/:\d+\//, ":9000/");

it.each(["user_assets_endpoint", "publish_user_assets_endpoint", "app_asset_endpoint"] as const)(
  "finds what was stored below %s while the backend had another port",
  (base) => {
    const url = `${entry(base)}picture`;
    for (const use of [mediaAddress, storedAssetId, (url: string) => assetUrl(url, "S")]) {
      // Compares two results, whatever form each function gives them.
      expect(use(atOldPort(url))).toBe(use(url));
    }
    expect(desktopAssetUrl(atOldPort(url), "avatars")).toBe(url);
  },
);

// The first is on localhost but below no base; the second has another host.
it.each(["http://localhost:9000/own/picture", "http://elsewhere.example:9000/ostrel-assets/picture"])(
  "leaves %s as it is",
  (url) => expect(mediaAddress(url)).toBe(url),
);
