import { config, util, type TSimplePathData } from "fabric";

/** Pages are kept and sent as text, and most of it would be digits that nobody can see. */
export function roundPath(path: TSimplePathData): TSimplePathData {
  return path.map(([command, ...numbers]) => [
    command,
    ...numbers.map((number) => util.toFixed(number, config.NUM_FRACTION_DIGITS)),
  ]) as TSimplePathData;
}
