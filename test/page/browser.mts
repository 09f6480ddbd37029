/** The browser for page tests: CHROMIUM_PATH, else on 64-bit Linux the one that comes with npm, else one on PATH. */
import { execFileSync, spawnSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';

const onPath = (): string | undefined =>
  (process.env.PATH ?? '')
    .split(path.delimiter)
    .flatMap((folder) =>
      ['chromium', 'google-chrome', 'chrome.exe'].map((name) => path.join(folder, name)),
    )
    .find((file) => fs.existsSync(file));

/** Unpacks the browser once, with fonts of its own, so that pictures are the same on each machine. */
function unpacked(): string {
  const folder = path.resolve('node_modules/.cache/chromium');
  const program = path.join(folder, 'chromium');
  const read = (name: string) =>
    brotliDecompressSync(fs.readFileSync(`node_modules/@sparticuz/chromium/bin/${name}.br`));
  if (!fs.existsSync(program)) {
    fs.mkdirSync(folder, { recursive: true });
    for (const name of ['al2023.tar', 'fonts.tar', 'swiftshader.tar']) {
      execFileSync('tar', ['-xC', folder, '--no-same-owner'], { input: read(name) });
    }
    fs.writeFileSync(`${program}.new`, read('chromium'), { mode: 0o755 });
    fs.renameSync(`${program}.new`, program);
  }
  // A bare machine lacks some of the libraries that the browser needs.
  if (spawnSync(program, ['--version']).status !== 0) {
    process.env.LD_LIBRARY_PATH = path.join(folder, 'lib');
  }
  const fonts = path.join(folder, 'own.conf');
  fs.writeFileSync(
    fonts,
    `<fontconfig><dir>${folder}/fonts</dir><dir>${path.resolve('node_modules/@expo-google-fonts')}</dir><cachedir>${folder}/c</cachedir></fontconfig>`,
  );
  process.env.FONTCONFIG_FILE = fonts;
  return program;
}

export function findBrowser(): string {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const found = process.platform === 'linux' && process.arch === 'x64' ? unpacked() : onPath();
  if (!found) throw new Error('No Chromium found: set CHROMIUM_PATH');
  return found;
}
