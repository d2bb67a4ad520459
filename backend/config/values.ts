import type { RemoteConfig } from '@/core/remote-config';
import { createStickerStoreConfig } from '../stickers/catalogue';
import { roleTemplateTags } from '../templates/templates';

/**
 * Oldest supported version of the app. Lower than any real version, so that no user is asked to
 * update.
 */
const MIN_APP_VERSION = '1.0.0';
/**
 * The app treats this version and all higher versions as still under review by an app store. The
 * number is higher than any real version, so that the app never counts as under review.
 */
const VERSION_IN_STORE_REVIEW = '999.0.0';

const emptyChangelog = {
  version: MIN_APP_VERSION,
  forceUpdate: false,
  description: { title: '', content: '', link: '' },
};

/**
 * Creates the remote configuration, keyed by the names that the app requests. For keys that are
 * missing here, such as the voices and the summary prompts, the app uses its built-in values.
 */
export const createRemoteConfig = (origin: string): Partial<RemoteConfig> => ({
  latestVersion: { android: MIN_APP_VERSION, ios: MIN_APP_VERSION },
  androidChangelog: emptyChangelog,
  iosChangelog: emptyChangelog,
  mainlandAndroidChangelog: emptyChangelog,
  androidAuditVersion: { version: VERSION_IN_STORE_REVIEW },
  iosAuditVersion: { version: VERSION_IN_STORE_REVIEW },
  templateRoleFilterTags: Object.values(roleTemplateTags),
  topicFilterTags: ['日常', '心情', '回憶', '假如'],
  stickersManager: createStickerStoreConfig(origin),
});
