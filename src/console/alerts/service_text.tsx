export { serviceText } from "../../design/text/service_text";
