import { observer } from "mobx-react-lite";
import type { ComponentProps } from "react";
import { LinkRow } from "../elements/settings_rows";

interface PageRowProps<Page extends string> extends Omit<ComponentProps<typeof LinkRow>, "autoFocus"> {
  model: { readonly cameFrom?: Page; open(page: Page): void };
  page: NoInfer<Page>;
}

function Row<Page extends string>({ model, page, ...row }: PageRowProps<Page>) {
  return <LinkRow onClick={() => model.open(page)} {...row} autoFocus={model.cameFrom === page} />;
}

/** Leads to another page of the dialog, and takes the focus again when one comes back from it. */
export const PageRow = observer(Row) as typeof Row;
