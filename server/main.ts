/*
 * Starts the lively world on one port and, once it listens, prints its address and the guest
 * accounts to sign in with.
 */
import { FIXED_CODE, startServer } from '.';
import { GUESTS } from './lively/cast';

/** Run by `npm start`: the built page and the API on one port, with the lively world. */
async function main() {
  const server = await startServer({
    port: Number(process.env.PORT ?? 8090),
    world: 'lively',
    pages: 'dist/web',
    actors: true,
    videoMs: 5000,
    onCode: (email, code) => console.log(`Sign-in code for ${email}: ${code}`),
    onRefused: ({ method, path, status, code, detail, mistake }) =>
      console.log(`${mistake ? '! ' : ''}${method} ${path} ${status} ${code} ${detail ?? ''}`),
  });
  // Padding to 20 characters lines up the roles; a longer address just pushes its role to the
  // right.
  const accounts = GUESTS.map(({ email, role }) => `  ${email.padEnd(20)} ${role}`).join('\n');
  console.log(`
Kelvor is at ${server.url}

Sign in with one of these addresses and the code ${FIXED_CODE}:
${accounts}
Any other address makes a new account; its code is printed here.
`);
}

// Setting `exitCode` instead of calling `process.exit` lets pending output finish.
main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
