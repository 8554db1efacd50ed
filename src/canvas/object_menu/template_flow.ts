/** A teacher writes an activity. */
export function isTemplateFlow(flowType: string | null | undefined): boolean {
  return flowType === "create_template" || flowType === "edit_template";
}
