/** An object of the native side that the app holds. */
export class SharedObject {
  addListener() {
    return { remove() {} };
  }
  removeListener() {}
  release() {}
}
