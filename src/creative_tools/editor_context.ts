import { createContext, use } from "react";
import type { EditorStore } from "./editor_store";

export const EditorContext = createContext<EditorStore | null>(null);

/** The editor around a component. Dialogs that stand outside of it get it handed over. */
export function useEditor(): EditorStore {
  const editor = use(EditorContext);
  if (!editor) throw new Error("This part works only inside the creative tools.");
  return editor;
}
