import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';
import type { WidgetClient } from './types';

interface MessageModule {
  updateWidgetData(key: string, json: string): unknown;
  reloadAllWidgets(): unknown;
}

interface StorageModule {
  setValue(key: string, json: string): unknown;
}

const getWidgetMessageModule = () =>
  requireOptionalNativeModule<MessageModule>('MsgWidgetDataModule');

/** The functions do nothing in builds without the widget's native modules. */
export const androidWidget: WidgetClient = {
  cacheDirectory: files.cacheDirectory ? `${files.cacheDirectory}widget_cache/` : null,
  canReadAppFiles: true,
  async setValue(key, value) {
    await requireOptionalNativeModule<StorageModule>('StorageModule')?.setValue(key, value);
  },
  async setMessage(key, json) {
    await getWidgetMessageModule()?.updateWidgetData(key, json);
  },
  async reload() {
    await getWidgetMessageModule()?.reloadAllWidgets();
  },
};
