import { anyone, person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { domainInfographic, lookUpDomain, mailInfographic } from "./domains";
import { infographicPage } from "./infographic";

/** What schools and districts do with Kivora, as figures and as a picture to share. */
export const domains: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    api.get("/api/admin/util/lookup_domain", person, lookUpDomain);
    api.get("/api/infographic/generate_domain_infographic", person, domainInfographic);
    api.getOnce("/api/infographic/email_iste_infographic", person, mailInfographic);
    api.open("/pages/infographic/:id", anyone, infographicPage);
  },
};
