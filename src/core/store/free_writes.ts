import { configure } from "mobx";

// A single write needs no action around it: what shows it follows at once. Development builds would warn of each.
configure({ enforceActions: "never" });
