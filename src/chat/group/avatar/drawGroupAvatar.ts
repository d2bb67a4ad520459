import type { View } from 'react-native';
import { waitWithTimeout } from '@/core/api';
import { logger } from '@/core/diagnostics';
import type { MetadataFreeImageUri } from '@/platform/images';
import { captureViewAsJpeg } from '@/platform/view-capture';
import { APP_ICON, toImageSource, type GroupAvatarItem } from './avatarItems';
import { renderOffscreenAvatarGrid } from './OffscreenAvatarRenderer';
import {
  GROUP_AVATAR_SIZE,
  layOutAvatarImages,
  MAX_GROUP_AVATAR_IMAGES,
} from './layOutAvatarImages';

const JPEG_QUALITY = 0.9;
const CAPTURE_TIMEOUT_MS = 2500;
const CAPTURE_RETRY_DELAY_MS = 250;

/**
 * Draws a group's avatar from the first four items, and resolves to the image file. Rejects if this
 * fails or takes too long.
 */
export function drawGroupAvatar(items: readonly GroupAvatarItem[]): Promise<MetadataFreeImageUri> {
  const shownItems = items.slice(0, MAX_GROUP_AVATAR_IMAGES);
  return renderOffscreenAvatarGrid(shownItems, async (view) => {
    try {
      return await captureGrid(view, shownItems);
    } catch (error) {
      // The phone may not have drawn the view yet, so try again once.
      logger.warning('[group] avatar capture failed, retry', error);
      await new Promise((resolve) => setTimeout(resolve, CAPTURE_RETRY_DELAY_MS));
      return captureGrid(view, shownItems);
    }
  });
}

async function captureGrid(
  view: View,
  items: readonly GroupAvatarItem[],
): Promise<MetadataFreeImageUri> {
  const capture = captureViewAsJpeg({
    view,
    // Phones capture the view. Browsers cannot do this, so they draw the same images again.
    images: layOutAvatarImages(items.map(toImageSource)),
    fallbackImage: APP_ICON,
    size: GROUP_AVATAR_SIZE,
    quality: JPEG_QUALITY,
  });
  const file = await waitWithTimeout(capture, CAPTURE_TIMEOUT_MS);
  if (!file) throw new Error('group avatar capture timeout');
  return file;
}
