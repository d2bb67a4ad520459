import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';
import type { WidgetHost } from './types';

interface MessageModule {
  updateWidgetData(key: string, json: string): unknown;
  reloadAllWidgets(): unknown;
}

interface StorageModule {
  setValue(key: string, json: string): unknown;
}

const getMessageModule = () => requireOptionalNativeModule<MessageModule>('MsgWidgetDataModule');

/** A build without the widget's modules has nobody to write for. */
export const androidWidget: WidgetHost = {
  cacheDirectory: files.cacheDirectory ? `${files.cacheDirectory}widget_cache/` : null,
  readsAppFiles: true,
  async setValue(key, text) {
    await requireOptionalNativeModule<StorageModule>('StorageModule')?.setValue(key, text);
  },
  async setMessage(key, json) {
    await getMessageModule()?.updateWidgetData(key, json);
  },
  async reload() {
    await getMessageModule()?.reloadAllWidgets();
  },
};
