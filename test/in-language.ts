/** Loads modules afresh, as the app does that starts on a device of this language. */
export function inLanguage<Loaded>(language: string, load: () => Loaded): Loaded {
  let loaded: Loaded | undefined;
  jest.isolateModules(() => {
    jest.doMock('@/platform/locales', () => ({ deviceLanguages: () => [language] }));
    loaded = load();
  });
  return loaded as Loaded;
}
