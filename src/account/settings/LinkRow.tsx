import { router, type Href } from 'expo-router';
import type { ReactNode } from 'react';
import { sensorTrack } from '@/core/analytics';
import { SettingRow } from '@/ui/kit';

interface LinkRowProps {
  title: string;
  note?: string;
  /** The current value of the setting. */
  value?: string;
  /** The row's name in analytics events. */
  name: string;
  /** The screen to open, or a function to call when the row is pressed. */
  to: Href | (() => unknown);
  /** Shown after the title. */
  badge?: ReactNode;
}

/**
 * A settings row that opens a screen or calls a function, and sends an analytics event when it is
 * pressed.
 */
export const LinkRow = ({ name, to, badge, ...row }: LinkRowProps) => (
  <SettingRow
    {...row}
    mark={badge}
    onPress={() => {
      sensorTrack.click('settings_click', { content_info: { content: name } });
      if (typeof to === 'function') to();
      else router.navigate(to);
    }}
  />
);
