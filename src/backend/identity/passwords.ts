/*
 * Hashes passwords with scrypt and checks them later. Each hash is one string that carries its own
 * cost and salt, so raising `cost` leaves stored hashes usable.
 */
import { randomBytes, type ScryptOptions, scrypt } from "node:crypto";
import { isSameSecret } from "backend/secrets";

export const minPasswordLength = 8;
const cost = 2 ** 15;

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString("base64url");
  // The result reads like `scrypt$32768$salt$key`; base64url has no `$`, so splitting is
  // unambiguous.
  return ["scrypt", cost, salt, await derive(password, salt, cost)].join("$");
}

/** Takes as long without a hash, so that the time doesn't tell whether an account exists. */
export async function matchesPassword(password: string, hash: string | undefined): Promise<boolean> {
  // Without a hash the defaults give the usual cost and an empty key, which no derived key equals.
  const [, storedCost = cost, salt = "", key = ""] = hash?.split("$") ?? [];
  return isSameSecret(await derive(password, salt, Number(storedCost)), key);
}

/**
 * `r` and `p` aren't stored, so changing them would make existing hashes fail. Scrypt needs about
 * 128 * N * r bytes, 32 MiB at the present cost, which is as much as Node's default limit;
 * `maxmem` allows twice that. NFKC makes an accented letter match however the keyboard composed
 * it.
 */
function derive(password: string, salt: string, N: number): Promise<string> {
  const options: ScryptOptions = { N, r: 8, p: 3, maxmem: 256 * 8 * N };
  return new Promise((resolve, reject) =>
    scrypt(password.normalize("NFKC"), salt, 32, options, (error, key) =>
      error ? reject(error) : resolve(key.toString("base64url")),
    ),
  );
}
