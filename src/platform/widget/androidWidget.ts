/*
 * Implements `WidgetClient` with two native modules, each looked up at the time of the call.
 * Values and messages take separate routes, so a key written by `setValue` goes to `StorageModule`
 * and one written by `setMessage` goes to `MsgWidgetDataModule`.
 */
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

/**
 * The widget on Android's home screen. In builds without its native modules, the functions do
 * nothing.
 */
export const androidWidget: WidgetClient = {
  cacheDirectory: files.cacheDirectory ? `${files.cacheDirectory}widget_cache/` : null,
  canReadAppFiles: true,
  async setValue(key, value) {
    await requireOptionalNativeModule<StorageModule>('StorageModule')?.setValue(key, value);
  },
  async setMessage(key, json) {
    // `?.` skips the call if the module is missing, and the promise still resolves.
    await getWidgetMessageModule()?.updateWidgetData(key, json);
  },
  async reload() {
    await getWidgetMessageModule()?.reloadAllWidgets();
  },
};
