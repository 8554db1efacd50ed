import { Button } from "../../design/core/button";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { useText } from "../../strings";
import { features } from "../features";
import styles from "./no_children.module.css";

/** What a family sees until it is connected to a child. */
export function NoChildren() {
  const t = useText("families");
  return (
    <section className={styles.page}>
      <img src={IMAGE_PATHS.EMPTY_STATES.parent} alt="" />
      <h2>{t("families:noStudentConnected")}</h2>
      <p>{t("families:addStudent.qrCodeOrClassLink")}</p>
      <Button variant="contained" onClick={() => features.openAddChildModal()}>
        {t("families:addStudent.addJournalButton")}
      </Button>
      <p>
        {t("families:addStudent.noQRCodeOrClassLink")}
        <br />
        {t("families:addStudent.reachOutForInvite")}
      </p>
    </section>
  );
}
