/** Loads modules again, as in an app that starts on a device with this language. */
export function inLanguage<Loaded>(language: string, load: () => Loaded): Loaded {
  let loaded: Loaded | undefined;
  jest.isolateModules(() => {
    jest.doMock('@/platform/locales', () => ({ deviceLanguages: () => [language] }));
    loaded = load();
  });
  return loaded as Loaded;
}
