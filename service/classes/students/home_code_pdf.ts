import type { TextStyle } from "../../files/pdf_pages";
import { PdfWriter } from "../../files/pdf_writer";
import type { ChildName } from "../../people/families/child_names";
import { photoPath } from "../../people/icons";
import type { Service } from "../../service";

const NAME: TextStyle = { size: 16, weight: 700 };
const CODE: TextStyle = { size: 24, weight: 700, color: [0.16, 0.3, 0.6] };
const BODY: TextStyle = { size: 11 };
/** So high is one student's slip, where the name takes one line of so many letters. */
const SLIP = 104;
const LETTERS = 40;
/** What tells namesakes apart takes no more than a picture with its gap. */
const PICTURE = 32;
const GAP = 4;

interface Slip extends ChildName {
  class_name: string;
  /** Or why there is none. */
  code: string;
  reason: string | null;
}

/** A slip for each student, to cut out and take home. */
export function printHomeCodes(
  service: Service,
  title: string,
  slips: Slip[],
): Promise<Uint8Array<ArrayBuffer>> {
  const writer = new PdfWriter(`${title} Home Learning Codes`);
  for (const { name, mark, class_name, code, reason } of slips) {
    writer.keepTogether(
      SLIP + Math.floor(name.length / LETTERS) * 2 * NAME.size + (mark ? GAP + PICTURE : 0),
    );
    writer.logo();
    writer.text(name, NAME);
    writer.text(class_name, BODY);
    if (reason) {
      writer.text(code, BODY);
    } else {
      if (mark?.number) writer.text(`Student ID: ${mark.number}`, BODY);
      if (mark?.photo) {
        writer.space(GAP);
        writer.picture(photoPath(service, mark.photo), PICTURE);
      }
      // In two halves it is easier to type. Blanks don't count.
      writer.text(code.replace(/^.{5}/, "$& "), CODE);
      writer.text(
        `Open the Kivora Learner app or ${service.pageOrigin}, choose I’m a Student and type this code. It is like a password: keep it safe.`,
        BODY,
      );
    }
    writer.space(14);
    writer.line();
    writer.space(10);
  }
  return writer.finish();
}
