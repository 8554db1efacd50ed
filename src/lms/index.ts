// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { LtiDistrictSetupCard } from "./in_other_screens";
