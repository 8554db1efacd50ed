import { alertService } from "../../console/alerts/alert_service";
import type { StudentRecord } from "../../core/records/school";
import { Avatar } from "../../design/core/avatar";

/** Small fingers hit the neighbour's name easily. Rejects when it was the wrong one. */
export function confirmStudent({ display_name, profile_photo_url }: StudentRecord): Promise<void> {
  return new Promise((resolve, reject) => {
    alertService.openColorMessageModal(
      `Sign in as ${display_name}?`,
      <Avatar src={profile_photo_url} size={88} imageOnly style={{ margin: "0 auto" }} />,
      "Sign In",
      "SUCCESS",
      resolve,
      // oxlint-disable-next-line typescript/prefer-promise-reject-errors -- nothing went wrong
      () => reject(),
    );
  });
}
