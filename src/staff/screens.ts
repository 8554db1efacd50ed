export { default as activeClasses } from "./dashboards/active_classes_screen";
export { default as summary } from "./dashboards/summary_screen";
export { default as statistics } from "./dashboards/statistics_screen";
export { default as districts } from "./dashboards/districts_screen";
