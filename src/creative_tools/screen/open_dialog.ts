import type { ReactNode } from "react";
import { openLayer } from "../../design/dialogs/open_dialog";
import type { EditorStore } from "../editor_store";

/** Shows a dialog until it closes itself, or the editor that it belongs to goes: then there is no answer. */
export function openDialog<Answer>(
  { closing }: EditorStore,
  render: (close: (answer?: Answer) => void) => ReactNode,
): Promise<Answer | undefined> {
  return openLayer<Answer>((close) => {
    closing.addEventListener("abort", () => close(), { once: true });
    return render(close);
  });
}
