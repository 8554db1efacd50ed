import { findBrowser } from "../../core/environment/device_info";
import { findDevice } from "./find_device";

/** "SM-T510 Chrome 131". All browsers of an iPad are one. */
export function SessionDeviceLabel({ userAgent }: { userAgent: string }) {
  const { model } = findDevice(userAgent);
  const { browser, version } = findBrowser(userAgent);
  const [major] = version.split(".");
  return <div>{model === "iPad" ? model : [model, browser, major].filter(Boolean).join(" ")}</div>;
}
