/*
 * Builds an X.509 certificate by hand, nesting DER values from the inside out, signs it with a
 * fresh key and returns both as PEM.
 */
import { generateKeyPairSync, randomBytes, sign } from 'node:crypto';

/** One value in DER: its tag, its length, its content. */
function der(tag: number, ...content: Buffer[]): Buffer {
  const body = Buffer.concat(content);
  const size: number[] = [];
  // Splits the length into bytes, highest first: 300 becomes 1, 44.
  for (let rest = body.length; rest > 0; rest >>= 8) size.unshift(rest & 255);
  // A length below 128 is one byte. A longer one is preceded by 128 plus its number of bytes, so
  // 300 is written 130, 1, 44.
  const length = body.length < 128 ? [body.length] : [128 + size.length, ...size];
  return Buffer.concat([Buffer.from([tag, ...length]), body]);
}
const sequence = (...content: Buffer[]) => der(0x30, ...content);
const oid = (hex: string) => der(0x06, Buffer.from(hex, 'hex'));
/**
 * UTCTime has a two-digit year and no fractions, hence the slice.
 */
const time = (at: Date) =>
  der(0x17, Buffer.from(`${at.toISOString().slice(2, 19).replace(/[-:T]/g, '')}Z`));

/** Creates a self-signed certificate for localhost. */
export function testCertificate(): { key: string; cert: string } {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const algorithm = sequence(oid('2a8648ce3d040302')); // ECDSA with SHA-256
  const name = sequence(der(0x31, sequence(oid('550403'), der(0x0c, Buffer.from('localhost')))));
  const day = 86_400_000;
  // Clients compare the host with these entries: the DNS name, then the IPv4 and IPv6 loopback
  // addresses.
  const names = sequence(
    der(0x82, Buffer.from('localhost')),
    der(0x87, Buffer.from([127, 0, 0, 1])),
    der(0x87, Buffer.concat([Buffer.alloc(15), Buffer.from([1])])),
  );
  // The order of the fields is fixed by X.509. The serial number starts with a 1 byte so that it
  // can't read as negative, and `name` appears twice, as issuer and as subject.
  const body = sequence(
    der(0xa0, der(0x02, Buffer.from([2]))), // version 3
    der(0x02, Buffer.concat([Buffer.from([1]), randomBytes(8)])),
    algorithm,
    name,
    sequence(time(new Date(Date.now() - day)), time(new Date(Date.now() + 30 * day))),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
    der(0xa3, sequence(sequence(oid('551d11'), der(0x04, names)))), // alternative names
  );
  // The leading 0 says that the bit string has no unused bits.
  const signature = der(0x03, Buffer.from([0]), sign('sha256', body, privateKey));
  const lines = sequence(body, algorithm, signature)
    .toString('base64')
    .match(/.{1,64}/g)!;
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    cert: `-----BEGIN CERTIFICATE-----\n${lines.join('\n')}\n-----END CERTIFICATE-----\n`,
  };
}
