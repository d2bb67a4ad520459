import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { buildFileResponse } from './range';

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.wasm': 'application/wasm',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff2': 'font/woff2',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.lottie': 'application/zip',
};

const compressibleTypes = new Set([
  '.html',
  '.js',
  '.css',
  '.json',
  '.map',
  '.wasm',
  '.ttf',
  '.otf',
  '.svg',
]);

/**
 * File names in these folders contain a hash of the content, so the files can be cached forever.
 */
const PERMANENTLY_CACHED_PATHS = /^\/(_expo|assets)\//;

type Encoding = 'br' | 'gzip';

const compressors: Record<Encoding, (content: Buffer) => Promise<Buffer>> = {
  br: (content) =>
    promisify(brotliCompress)(content, {
      params: {
        [constants.BROTLI_PARAM_QUALITY]: 5,
        [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
      },
    }),
  gzip: promisify(gzip),
};

/**
 * Serves the built web app. Paths without a file extension belong to screens of the app, so they
 * return `index.html`.
 */
export function serveWebApp(webDir: string) {
  const compressedFiles = new Map<string, Promise<Buffer>>();

  async function findFile(path: string): Promise<{ file: string; changed: number } | undefined> {
    const file = normalize(join(webDir, decodeURIComponent(path)));
    if (!file.startsWith(webDir + sep)) return undefined;
    const found = await stat(file).catch(() => undefined);
    return found?.isFile() ? { file, changed: found.mtimeMs } : undefined;
  }

  function compressFile(file: string, modifiedAt: number, encoding: Encoding): Promise<Buffer> {
    const key = `${encoding} ${modifiedAt} ${file}`;
    const compressedFile = compressedFiles.get(key) ?? readFile(file).then(compressors[encoding]);
    compressedFiles.set(key, compressedFile);
    compressedFile.catch(() => compressedFiles.delete(key));
    // The app has only a few dozen files. If the cache is much larger than that, its oldest entry
    // belongs to an earlier build, so delete this entry.
    if (compressedFiles.size > 200)
      compressedFiles.delete(compressedFiles.keys().next().value ?? '');
    return compressedFile;
  }

  return async (request: IncomingMessage, response: ServerResponse, path: string) => {
    const isScreen = extname(path) === '';
    const found = await findFile(isScreen ? '/index.html' : path);
    if (!found || !['GET', 'HEAD'].includes(request.method ?? '')) {
      return void response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
    }
    const { file, changed: modifiedAt } = found;
    const type = extname(file);
    const encoding = compressibleTypes.has(type)
      ? chooseEncoding(request.headers['accept-encoding']?.toString())
      : undefined;
    const tag = `"${modifiedAt.toString(36)}${encoding ?? ''}"`;
    response.setHeader('etag', tag);
    response.appendHeader('vary', 'accept-encoding');
    response.setHeader(
      'cache-control',
      PERMANENTLY_CACHED_PATHS.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    if (request.headers['if-none-match'] === tag) return void response.writeHead(304).end();

    const { status, content, headers } = encoding
      ? {
          status: 200,
          content: await compressFile(file, modifiedAt, encoding),
          headers: { 'content-encoding': encoding },
        }
      : buildFileResponse(await readFile(file), request.headers.range);
    response.writeHead(status, {
      'content-type': contentTypes[type] ?? 'application/octet-stream',
      'content-length': content.length,
      ...headers,
    });
    response.end(request.method === 'HEAD' ? undefined : content);
  };
}

function chooseEncoding(accepted = ''): Encoding | undefined {
  if (/\bbr\b/.test(accepted)) return 'br';
  return /\bgzip\b/.test(accepted) ? 'gzip' : undefined;
}
