import { scriptOnDemand } from "../../core/utils/load_on_demand";

/** Their fields are a third of what the editor would need to open. */
export const fetchObjectDialogs = scriptOnDemand(() => import("./object_dialogs"));
