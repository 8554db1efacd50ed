import { scriptOnDemand } from "../core/utils/load_on_demand";

export const classCodePoster = scriptOnDemand(() => import("./codes/poster_screen"));
