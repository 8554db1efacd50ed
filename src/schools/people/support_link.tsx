import { buildSettings } from "../../core/build_settings";
import { Link } from "../../design/core/link";

/** Kivora's staff settle what a school can't. */
export function SupportLink() {
  return (
    <Link href={buildSettings.supportRequestUrl} target="_blank">
      Kivora Support
    </Link>
  );
}

/** What a teacher's account doesn't bring along. */
export function StaysBehind() {
  return (
    <>
      Note: classes and students will NOT be automatically moved; reach out to <SupportLink /> for assistance.
    </>
  );
}
