require('./test/temporary-folder');

process.env.EXPO_PUBLIC_USE_RN_FETCH = '1'; // leaves Node's fetch in place: a phone's own needs native code
process.env.EXPO_PUBLIC_LOCAL_MEETINGS = '1'; // the hosted ones can't be reached
process.env.TZ ??= 'Europe/Madrid'; // a zone with summer time, whatever the machine's own

const babel = {
  presets: [require.resolve('expo/internal/babel-preset')],
  plugins: ['@babel/plugin-transform-dynamic-import'],
};
const project = (folder, platform) => ({
  preset: `jest-expo/${platform}`,
  displayName: `${folder} ${platform}`,
  testMatch: [`<rootDir>/test/${folder}/**/*.test.ts?(x)`],
  setupFilesAfterEnv: [`<rootDir>/test/${folder}/setup.ts`],
  moduleNameMapper: {
    '^\\./(ExpoSQLite|SQLiteDevToolsClient)$': '<rootDir>/test/sqlite.ts',
    '^@/(.*)$': '<rootDir>/src/$1',
  },
  transform: {
    '\\.[jt]sx?$': [
      'babel-jest',
      {
        ...babel,
        caller: { name: 'metro', bundler: 'jest', platform, supportsReactCompiler: true },
      },
    ],
  },
});

module.exports = {
  testTimeout: 300_000,
  maxWorkers: '100%', // by default one core stays unused, which is half of two
  workerIdleMemoryLimit: '600MB', // each worker would grow beyond 1.5 GB otherwise
  projects: [project('lib', 'android'), project('phone', 'android'), project('phone', 'ios')],
};
