import { homeScreenWidget } from '@/platform/widget';
import type { WidgetMessageData } from './widgetMessage';

/** The app has only one home-screen widget, which shows the newest message from a role. */
type WidgetKind = 'message';

/** Stores what the widget shows after the next `reloadSpecificWidget`. Never rejects. */
export async function updateSpecificWidgetData(
  _kind: WidgetKind,
  data: WidgetMessageData,
): Promise<void> {
  await homeScreenWidget.setMessage('msg_widget_data', JSON.stringify(data)).catch(() => undefined);
}

/** Makes the system draw the widget again, with the stored data. Never rejects. */
export async function reloadSpecificWidget(_kind: WidgetKind): Promise<void> {
  await homeScreenWidget.reload().catch(() => undefined);
}

/** Stores new data for the widget and shows it. Does nothing without data. Never rejects. */
export async function syncSpecificDataToWidget(
  kind: WidgetKind,
  data: WidgetMessageData | null | undefined,
): Promise<void> {
  if (!data) return;
  await updateSpecificWidgetData(kind, data);
  await reloadSpecificWidget(kind);
}
