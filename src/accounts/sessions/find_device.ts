interface Device {
  kind: "desktop" | "phone" | "tablet";
  system?: "android" | "apple";
  /** As far as its browser tells it. */
  model: string;
}

/** Newer browsers say "K" for all of them. */
const ANDROID_MODEL = /Android [\d.]+; (?:[a-z]{2}-[a-z]{2}; )?(?!K\))([^;)]+?)(?: Build\/[^;)]*)?[;)]/i;

/** What a browser's name for itself says of the device. */
export function findDevice(userAgent: string): Device {
  const [apple] = /iPad|iPhone|iPod|Macintosh/.exec(userAgent) ?? [];
  if (apple) {
    const kind = apple === "iPad" ? "tablet" : apple === "Macintosh" ? "desktop" : "phone";
    return { kind, system: "apple", model: apple };
  }
  if (!userAgent.includes("Android")) return { kind: "desktop", model: "" };
  return {
    kind: userAgent.includes("Mobile") ? "phone" : "tablet",
    system: "android",
    model: ANDROID_MODEL.exec(userAgent)?.[1] ?? "",
  };
}
