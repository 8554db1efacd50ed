import type { Database } from "../database/database";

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
  const row = db.get<{ networks: string | null }>(
    "SELECT json_extract(settings, '$.trusted_ips') AS networks FROM org WHERE org_id = @orgId",
    { orgId },
  );
  const networks = JSON.parse(row?.networks ?? "[]") as string[];
  if (!networks.length) return false;
  // Servers write addresses of the older kind within the newer one.
  const plain = address?.replace(/^::ffff:/i, "") ?? "";
  return !/^[\d.]+$/.test(plain) || !networks.some((network) => isWithin(plain, network));
}
