import type { Database } from "../database/database";
import { schoolSettings } from "./school_settings";
import { orgRow } from "./rows";

function bitsOf(address: string): number {
  return address.split(".").reduce((bits, part) => bits * 256 + Number(part), 0);
}

function isWithin(address: string, network: string): boolean {
  const [base = "", length] = network.split("/");
  const size = 2 ** (32 - Number(length));
  return Math.floor(bitsOf(address) / size) === Math.floor(bitsOf(base) / size);
}

/** Some schools let students see each other's work only within their own networks. */
export function isAwayFromSchool(db: Database, orgId: string | null, address: string | undefined): boolean {
  if (!orgId) return false;
  const { trusted_ips: networks } = schoolSettings(orgRow(db, orgId));
  if (!networks.length) return false;
  // Servers write addresses of the older kind within the newer one.
  const plain = address?.replace(/^::ffff:/i, "") ?? "";
  return !/^[\d.]+$/.test(plain) || !networks.some((network) => isWithin(plain, network));
}
