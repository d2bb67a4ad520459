import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';

const native = requireOptionalNativeModule<{ putOnWhite(uri: string): Promise<string | null> }>(
  'OmbrinWhiteGround',
);

/**
 * Draws a picture on a white ground: a JPEG has no transparency, and Android would leave black in its
 * place. Black is still better than no picture, where there is no room for a copy.
 */
export async function onWhite<Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> {
  const copy = await native?.putOnWhite(uri).catch(() => null);
  if (!copy) return draw(uri);
  try {
    return await draw(copy);
  } finally {
    files.delete(copy).catch(() => undefined);
  }
}
