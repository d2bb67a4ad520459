import { router, type Href } from 'expo-router';
import type { ReactNode } from 'react';
import { sensorTrack } from '@/core/analytics';
import { SettingRow } from '@/ui/kit';

interface LinkRowProps {
  title: string;
  note?: string;
  /** What is chosen now. */
  value?: string;
  /** Its name in the statistics. */
  name: string;
  /** Where a press leads: a screen, or something else that it does. */
  to: Href | (() => unknown);
  mark?: ReactNode;
}

/** A row that leads on, and tells the statistics so. */
export const LinkRow = ({ name, to, ...row }: LinkRowProps) => (
  <SettingRow
    {...row}
    onPress={() => {
      sensorTrack.click('settings_click', { content_info: { content: name } });
      if (typeof to === 'function') to();
      else router.navigate(to);
    }}
  />
);
