import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  sign,
  verify,
  type JsonWebKey,
  type KeyObject,
} from "node:crypto";
import type { Service } from "../service";

/**
 * The messages between a learning platform and Kivora are signed texts, which go through the browser of whoever works
 * there. Each side checks them with the public key of the other.
 */

/** Kivora, and the platform that the local service plays. */
type Signer = "kivora" | "platform";

const ALGORITHM = "RS256";

/** Made when it is first needed, so that no two Kivoras have the same. */
function privateKey({ db, secrets }: Service, name: Signer): KeyObject {
  const row = db.get<{ private_key: string }>("SELECT private_key FROM lms_key WHERE name = @name", { name });
  const kept = row && secrets.unseal(row.private_key);
  if (kept) return createPrivateKey(kept);
  const key = generateKeyPairSync("rsa", { modulusLength: 2048 }).privateKey;
  const text = key.export({ type: "pkcs8", format: "pem" }) as string;
  db.put("lms_key", { name, private_key: secrets.seal(text) });
  return key;
}

/** For the other side. */
export function publicKey(service: Service, name: Signer): JsonWebKey {
  const key = createPublicKey(privateKey(service, name)).export({ format: "jwk" });
  return { ...key, alg: ALGORITHM, use: "sig", kid: name };
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

export function signMessage(service: Service, name: Signer, claims: object): string {
  const text = `${encode({ alg: ALGORITHM, typ: "JWT", kid: name })}.${encode(claims)}`;
  return `${text}.${sign("sha256", Buffer.from(text), privateKey(service, name)).toString("base64url")}`;
}

/** What a message says, if that one has signed it. The message itself never chooses how it is checked. */
export function readMessage<Claims>(service: Service, name: Signer, message: string): Claims | undefined {
  const [header = "", claims = "", signature = "", ...rest] = message.split(".");
  const isSigned =
    !rest.length &&
    verify(
      "sha256",
      Buffer.from(`${header}.${claims}`),
      createPublicKey(privateKey(service, name)),
      Buffer.from(signature, "base64url"),
    );
  return isSigned ? (JSON.parse(Buffer.from(claims, "base64url").toString()) as Claims) : undefined;
}
