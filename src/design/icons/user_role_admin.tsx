export { School as UserRoleAdmin } from "./school";
