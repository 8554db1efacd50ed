import type { PagedTable } from "./elements/paged_table";
import { ScreenController } from "./screen";

/** A screen with one table, which follows the address as long as the visit lasts. */
export abstract class TableScreen extends ScreenController {
  abstract readonly table: Pick<PagedTable<unknown>, "start">;

  override start(): void {
    this.onLeave(this.table.start());
  }
}
