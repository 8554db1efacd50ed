import type { Api, ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { familySignupUrl, findClassCode } from "../people/class_codes";
import { childName } from "../people/families/child_names";
import { classRow, personRow } from "../people/rows";

/** Says what a scanned code stands for. Codes are credentials: they are written into no log. */
export function scanQrCode(request: ApiRequest, scanners: Api["scanners"]): object {
  const code = request.parameters.text("qr_code");
  for (const scan of scanners) {
    const found = scan(request, code);
    if (found) return found;
  }
  throw gone("This code has ended.", "Please ask for a new one, or scan another code.");
}

/** Codes of classes: a child's code for its family, or the class's own. */
export function scanClassCode({ service, db }: ApiRequest, text: string): object | undefined {
  const code = findClassCode(service, text, ["family", "qr"]);
  if (!code) return undefined;
  const { class_id, class_name } = classRow(db, code.class_id)!;
  const found = { class: { class_id, name: class_name, invite_url: familySignupUrl(service, class_id) } };
  if (!code.person_id) return { type: "CLASS_ID_AND_CLASS_TOKEN", ...found };
  const { person_id } = personRow(db, code.person_id)!;
  const display_name = childName(db, class_id, person_id);
  return { type: "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID", ...found, student: { person_id, display_name } };
}
