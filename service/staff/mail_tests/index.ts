import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { sendTestMail } from "./send_test_mail";

/** Sends any of Kivora's mails, so that staff see what people get. */
export const mailTests: Subsystem = {
  addRoutes(api) {
    api.getOnce("/api/admin/tests/email_tests", person, forStaff(sendTestMail));
  },
};
