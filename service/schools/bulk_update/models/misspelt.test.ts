/*
 * Checks isMisspelt with pairs of a typed and a registered name, some with slips and some with
 * short or different names.
 */
import { expect, test } from "vitest";
import { isMisspelt } from "./misspelt";

const pairs = (text: string) => text.split(", ").map((pair) => pair.split("/") as [string, string]);

test("a slip in a first name is told from a short name", () => {
  const slips = pairs(
    "Tmo/Tom, Olivai/Olivia, Jon/John, Ana/Anna, Mia/Maya, Micheal/Michael, Catherine/Katherine, Sofia/Sophia, Stephen/Steven, " +
      "Jose/José, Phuong/Phương, Jean Luc/Jean-Luc, Xinyi/Xin Yi, 小明/晓明",
  );
  const names = pairs(
    "Liz/Elizabeth, Katie/Katherine, Bob/Robert, Danny/Daniel, Charlie/Charles, Tommy/Thomas, Jimmy/James, Dave/David, " +
      "Alfie/Alfred, Rosie/Rose, Joey/Joel, Jack/John, Harry/Henry, Lena/Elena, Ben/BENJAMIN, Ben/BEN, Ana/Ana Maria, Amy/Xinyi, 小明/大伟",
  );
  // Both lists go through one filter, so a missed slip and a short name taken for a slip each
  // break the equality.
  expect([...slips, ...names].filter((pair) => isMisspelt(...pair))).toEqual(slips);
});
