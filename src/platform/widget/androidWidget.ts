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

/** The functions do nothing in builds without the widget's native modules. */
export const androidWidget: WidgetHost = {
  cacheDirectory: files.cacheDirectory ? `${files.cacheDirectory}widget_cache/` : null,
  readsAppFiles: true,
  async setValue(key, value) {
    await requireOptionalNativeModule<StorageModule>('StorageModule')?.setValue(key, value);
  },
  async setMessage(key, json) {
    await getMessageModule()?.updateWidgetData(key, json);
  },
  async reload() {
    await getMessageModule()?.reloadAllWidgets();
  },
};
