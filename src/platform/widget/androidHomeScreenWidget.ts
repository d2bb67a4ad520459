/*
 * Sends the app's widget data to two native modules: `setValue` writes through `StorageModule`,
 * while `setMessage` and `reload` go to `MsgWidgetDataModule`. Each call looks its module up
 * again, and a missing module makes the call resolve without effect.
 */
import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';
import type { HomeScreenWidget } from './types';

interface HomeScreenWidgetNativeModule {
  updateWidgetData(key: string, json: string): unknown;
  reloadAllWidgets(): unknown;
}

interface StorageModule {
  setValue(key: string, json: string): unknown;
}

const getHomeScreenWidgetNativeModule = () =>
  requireOptionalNativeModule<HomeScreenWidgetNativeModule>('MsgWidgetDataModule');

/**
 * The widget on Android's home screen. In builds without its native modules, the functions do
 * nothing.
 */
export const androidHomeScreenWidget: HomeScreenWidget = {
  cacheDirectory: files.cacheDirectory ? `${files.cacheDirectory}widget_cache/` : null,
  canReadAppFiles: true,
  async setValue(key, value) {
    // If the native method returns a promise, `await` passes its rejection on to the caller.
    await requireOptionalNativeModule<StorageModule>('StorageModule')?.setValue(key, value);
  },
  async setMessage(key, json) {
    await getHomeScreenWidgetNativeModule()?.updateWidgetData(key, json);
  },
  async reload() {
    await getHomeScreenWidgetNativeModule()?.reloadAllWidgets();
  },
};
