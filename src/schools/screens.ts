export { default as dashboard } from "./dashboard/dashboard_screen";
