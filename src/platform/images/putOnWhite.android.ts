import { requireOptionalNativeModule } from 'expo';

const native = requireOptionalNativeModule<{ putOnWhite(uri: string): Promise<string | null> }>(
  'OmbrinWhiteGround',
);

/**
 * A JPEG has no transparency, and Android would leave black in its place. Black is still better than
 * no picture, where there is no room for a copy.
 */
export const putOnWhite = async (uri: string): Promise<string> =>
  (await native?.putOnWhite(uri).catch(() => null)) ?? uri;
