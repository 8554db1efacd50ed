/** Media that the phone app holds on the device, or serves for a while. */
export function isMobileAssetURL(url: string): boolean {
  return (
    url.startsWith("file://") || url.includes("AndroidLocalFile") || url.includes("/ServerTemporaryAssets/")
  );
}
