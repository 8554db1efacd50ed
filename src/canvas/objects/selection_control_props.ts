import { Colors } from "../../design/theme/colors";

/** How the handles of every object look. */
export const SELECTION_CONTROL_PROPS = {
  cornerStyle: "circle",
  cornerSize: 14,
  cornerColor: Colors.white,
  cornerStrokeColor: Colors.border,
  borderColor: Colors.border,
  transparentCorners: false,
} as const;
