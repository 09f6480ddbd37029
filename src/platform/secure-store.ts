/**
 * The page's secure store: entries are in IndexedDB, encrypted with a key that can't be exported.
 */
export type SecretAccess = 'default' | 'unlocked here';

/**
 * `iv` isn't secret: decryption needs it again, and as each write makes a new one, it also tells
 * versions of an entry apart.
 */
interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const STORE = 'secrets';
/**
 * The key lies in the same store as the entries, so no secret may have this name.
 */
const KEY = '#key';

let opening: Promise<IDBDatabase> | undefined;

/**
 * All calls share one connection. A failed opening is forgotten, so that the next call tries
 * again.
 */
const open = (): Promise<IDBDatabase> =>
  (opening ??= new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('kelvor-secrets', 1);
    // Runs only for a new database or a higher version, so another store would need a higher
    // version number.
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  }).catch((error: unknown) => {
    opening = undefined;
    throw error;
  }));

/** Runs one request in its own transaction; resolves when the transaction is committed. */
async function transact<T>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<T> | void,
): Promise<T> {
  const database = await open();
  return new Promise<T>((resolve, reject) => {
    const transaction = database.transaction(STORE, mode);
    const request = work(transaction.objectStore(STORE));
    transaction.oncomplete = () => resolve(request?.result as T);
    transaction.onerror = () => reject(transaction.error);
    // A commit can fail without a request failing, for instance when storage is full; then only
    // `abort` fires.
    transaction.onabort = () => reject(transaction.error);
  });
}

/**
 * The name is authenticated along with the data, so an entry copied to another name fails to
 * decrypt.
 */
const algorithm = (name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(name),
});

/** Concurrent first calls get the same key: the first one stored stays. */
async function sealingKey(): Promise<CryptoKey> {
  const held = await transact<CryptoKey | undefined>('readonly', (store) => store.get(KEY));
  if (held) return held;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Key generation can't happen inside a transaction, which would end during the wait. Another tab
  // may thus have stored a key since the first read, so this looks again before it writes, and the
  // last read returns whichever key won.
  await transact('readwrite', (store) => {
    const old = store.get(KEY);
    old.onsuccess = () => {
      if (!old.result) store.put(made, KEY);
    };
  });
  return transact<CryptoKey>('readonly', (store) => store.get(KEY));
}

const readSealed = (name: string) =>
  transact<Sealed | undefined>('readonly', (store) => store.get(name));

async function unseal(name: string, sealed: Sealed): Promise<string> {
  const plain = await crypto.subtle.decrypt(
    algorithm(name, sealed.iv),
    await sealingKey(),
    sealed.data,
  );
  return new TextDecoder().decode(plain);
}

export async function readSecret(
  name: string,
  _access: SecretAccess = 'default',
): Promise<string | null> {
  const sealed = await readSealed(name);
  return sealed ? unseal(name, sealed) : null;
}

export async function writeSecret(
  name: string,
  value: string,
  _access: SecretAccess = 'default',
): Promise<void> {
  // AES-GCM must never use an iv twice with the same key.
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const text = new TextEncoder().encode(value);
  const data = await crypto.subtle.encrypt(algorithm(name, iv), await sealingKey(), text);
  await transact('readwrite', (store) => store.put({ iv, data } satisfies Sealed, name));
}

/** Changes with each write of the entry without revealing its value; null if there is no entry. */
export const secretMark = async (name: string): Promise<string | null | undefined> =>
  (await readSealed(name))?.iv.join('.') ?? null;

/** Deletes an entry, unless another tab has replaced its value: then returns false. */
export async function deleteOwnSecret(name: string, value: string): Promise<boolean> {
  const sealed = await readSealed(name);
  if (!sealed) return true;
  let isOwn = (await unseal(name, sealed)) === value;
  if (!isOwn) return false;
  // Decryption, too, would outlast a transaction, so the value is compared before it. Comparing
  // the iv and deleting in one transaction then ensures that a value written in between survives.
  await transact<undefined>('readwrite', (store) => {
    const found: IDBRequest<Sealed | undefined> = store.get(name);
    found.onsuccess = () => {
      isOwn = found.result?.iv.join() === sealed.iv.join();
      if (isOwn) store.delete(name);
    };
  });
  return isOwn;
}

export const deleteSecret = (name: string, _access: SecretAccess = 'default'): Promise<void> =>
  transact<undefined>('readwrite', (store) => store.delete(name));
