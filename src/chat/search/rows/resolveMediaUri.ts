import { buildQiniuUrl, QINIU_MEDIA_URLS } from '@/core/uploads';
import { files } from '@/platform/files';
import type { ChatSearchResultContent } from '../content/getChatSearchResultContent';

/** An address from which the picture or the sound can be loaded here. */
export function resolveMediaUri({
  uri,
  qiniuKey,
  kind,
}: Pick<ChatSearchResultContent, 'uri' | 'qiniuKey' | 'kind'>): string | undefined {
  if (!qiniuKey) return uri && files.toLoadableUri(uri);
  if (/^https?:\/\//i.test(qiniuKey)) return qiniuKey;
  const key = qiniuKey.replace(/^\/+/, '');
  return kind === 'image' ? buildQiniuUrl(key) : QINIU_MEDIA_URLS + key;
}
