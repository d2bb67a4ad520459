import fs from 'node:fs';
import path from 'node:path';

interface BundledAsset {
  httpServerLocation: string;
  name: string;
  type: string;
  fileHashes: string[];
}

/**
 * Returns a function that finds the file of an image. The function converts the image's URI on a
 * phone to a path in the build.
 */
export function createAssetFinder(bundlePath: string): (uri: string) => string | undefined {
  const folder = path.resolve(bundlePath.slice(0, bundlePath.indexOf('_expo')), 'assets');
  const files = new Map<string, string>();
  for (const [, json] of fs
    .readFileSync(bundlePath, 'utf8')
    .matchAll(/registerAsset\((\{[^}]*\})\)/g)) {
    const { httpServerLocation, name, type, fileHashes } = JSON.parse(json!) as BundledAsset;
    const assetPath = `${httpServerLocation.slice(1)}/${name}`;
    const file = `file://${path.join(folder, fileHashes.at(-1)!)}`;
    files.set(`${assetPath}.${type}`, file);
    // On Android, images are resources. Convert the path to the name of the resource, as React
    // Native does: with only lower-case letters, digits and underscores, and without the prefix
    // "assets_".
    const resource = assetPath.toLowerCase().replace(/\//g, '_');
    files.set(resource.replace(/[^a-z0-9_]/g, '').replace(/^assets_/, ''), file);
  }
  return (uri) =>
    files.get(
      uri
        .replace(/^file:\/\/\/phone\//, '')
        .replace(/^drawable-\w+\/(\w+)\.\w+$/, '$1')
        .replace(/@\dx(?=\.)/, ''),
    );
}
