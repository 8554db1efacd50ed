import type { Subsystem } from "../subsystems";
export const consoleScreens: Subsystem = { schema: "" };
