/*
 * Answers anyone who asks for the features with an empty object.
 */
import type { Api } from "../http/api";
import { anyone } from "../rights";

export function addRoutes(api: Api): void {
  api.get("/api/app/features", anyone, () => ({}));
}
