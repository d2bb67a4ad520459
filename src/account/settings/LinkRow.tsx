import { router, type Href } from 'expo-router';
import type { ReactNode } from 'react';
import { sensorTrack } from '@/core/analytics';
import { SettingRow } from '@/ui/kit';

interface LinkRowProps {
  title: string;
  note?: string;
  /** The current value of the setting. */
  value?: string;
  analyticsName: string;
  /** Called when the row is pressed, before `to` opens. */
  onPress?: () => void;
  /** The screen that the row opens. */
  to?: Href;
  /** Shown after the title. */
  badge?: ReactNode;
}

/** A settings row that opens a screen or a modal. Each press sends an analytics event. */
export const LinkRow = ({ analyticsName, onPress, to, badge, ...row }: LinkRowProps) => (
  <SettingRow
    {...row}
    mark={badge}
    onPress={() => {
      sensorTrack.click('settings_click', { content_info: { content: analyticsName } });
      onPress?.();
      if (to) router.navigate(to);
    }}
  />
);
