/*
 * Serves the built app from a folder. A path is decoded and looked up as a file; if there is none,
 * the app's own addresses get index.html, while missing build assets get a 404. The content type
 * comes from the file's extension.
 */
import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
};

/** Returns the root for a malformed URL. */
function readPath(urlPath: string): string {
  // `decodeURIComponent` throws on broken escapes such as `%zz`.
  try {
    // The leading slash makes the path absolute, so `normalize` drops surplus `..` steps:
    // `/../../a` becomes `/a`, and the later join starts from the root folder.
    return path.normalize(`/${decodeURIComponent(urlPath)}`);
  } catch {
    return '/';
  }
}

/** Pages beside the app that it opens in the browser. */
export const isElsewhere = (urlPath: string): boolean =>
  /^\/(studio|developers|delete-account)\/?$/.test(urlPath);

export const sendElsewhere = (response: ServerResponse) =>
  response
    .writeHead(200, { 'content-type': TYPES['.txt'] })
    .end('This page belongs to the real server. The local one does not have it.\n');

/** Serves the built page: every address of the app is index.html. */
export function sendPage(
  folder: string,
  urlPath: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const root = path.resolve(folder);
  let file = path.join(root, readPath(urlPath));
  const built = /^\/(_expo|assets)\//.test(urlPath); // their names contain a content hash
  if (!fs.statSync(file, { throwIfNoEntry: false })?.isFile()) {
    // Answering with index.html here would hand HTML to a browser that asked for a script or an
    // image.
    if (built) {
      response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
      return;
    }
    file = path.join(root, 'index.html');
  }
  // Looked up again because `file` may now be index.html; its size becomes the content length.
  const found = fs.statSync(file, { throwIfNoEntry: false });
  if (!found) {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('The page has not been built.');
    return;
  }
  response.writeHead(200, {
    'content-type': TYPES[path.extname(file)] ?? 'application/octet-stream',
    'content-length': found.size,
    'cache-control': built ? 'public, max-age=31536000, immutable' : 'no-cache',
    'content-security-policy': "frame-ancestors 'none'",
  });
  // HEAD gets the same headers, length included, but no body.
  if (request.method === 'HEAD') response.end();
  else fs.createReadStream(file).pipe(response);
}
