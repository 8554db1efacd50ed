/*
 * Shows the home learning page inside a dialog, with a model of its own that dismisses the dialog
 * when it leaves.
 */
import { useEffect, useState } from "react";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { HomeLearning, type HomeLearningPlace } from "./home_learning";
import { HomeLearningPage } from "./home_learning_page";

export default function HomeLearningDialog({ dialog, ...place }: HomeLearningPlace & { dialog: OpenDialog }) {
  // The initializer runs once per mounted dialog, so later renders keep the same model.
  const [model] = useState(() => new HomeLearning(place, () => dialog.dismiss()));
  useEffect(() => void model.start(), [model]);
  return <HomeLearningPage model={model} />;
}
