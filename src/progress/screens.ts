export { default as dashboard } from "./dashboard/dashboard_screen";
export { default as activitiesWeek } from "./week/activities_week_screen";
