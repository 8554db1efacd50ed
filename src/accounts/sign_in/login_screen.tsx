import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { CircularProgress } from "../../design/core/circular_progress";
import { LoginController } from "./login_controller";
import { RoleChoice } from "./role_choice";
import { RoleForms } from "./role_forms";
import styles from "./login_screen.module.css";

export default defineScreen(
  LoginController,
  observer(function LoginScreen({ controller }) {
    if (controller.isLeading) return <CircularProgress className={styles.waiting} />;
    return controller.role ? <RoleForms page={controller} /> : <RoleChoice page={controller} />;
  }),
);
