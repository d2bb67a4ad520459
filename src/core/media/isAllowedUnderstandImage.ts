const UNDERSTOOD = ['png', 'jpg', 'jpeg', 'webp', 'heic', 'heif'];
const UNDERSTOOD_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/heic', 'image/heif'];

function getExtension(uri: string): string {
  const path = uri.split('?')[0]!;
  return path.includes('.') ? path.slice(path.lastIndexOf('.') + 1).toLowerCase() : '';
}

/** Whether the AI can look at a picked picture: by its type, else by its name. */
export const isAllowedUnderstandImage = (asset: {
  uri: string;
  mimeType?: string | null;
}): boolean =>
  UNDERSTOOD_TYPES.includes(asset.mimeType?.toLowerCase() ?? '') ||
  UNDERSTOOD.includes(getExtension(asset.uri));
