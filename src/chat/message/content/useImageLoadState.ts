import { useState } from 'react';
import type { UserImageMessageContent } from '@/model';
import { files } from '@/platform/files';
import { getStoredFileUrl } from '@/store/quotes';

type SentImage = Pick<UserImageMessageContent, 'qiniuUrl' | 'imageUri'>;

const getImageUrl = ({ qiniuUrl, imageUri }: SentImage): string | undefined =>
  qiniuUrl ? getStoredFileUrl(qiniuUrl) : imageUri && files.toLoadableUri(imageUri);

/**
 * Returns the URL of an image, whether the image has failed to load, and a function that records a
 * failure. The image counts as failed until its URL changes.
 */
export function useImageLoadState(image: SentImage) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const url = getImageUrl(image);
  return {
    url,
    hasFailed: !url || failedUrl === url,
    markAsFailed: () => setFailedUrl(url),
  };
}
