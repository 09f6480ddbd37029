/**
 * The developers' performance mode: a separate build that talks to a local server with made-up
 * data. Its address and token are build settings that no other build has.
 */
export const PERF_LOCAL = process.env.EXPO_PUBLIC_PERF_LOCAL === '1';
export const PERF_API = process.env.EXPO_PUBLIC_PERF_API ?? '';
export const PERF_TOKEN = process.env.EXPO_PUBLIC_PERF_TOKEN ?? '';
