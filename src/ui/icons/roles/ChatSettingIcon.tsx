import { Path } from 'react-native-svg';
import { Icon } from '../Icon';
import { getCirclePath } from '../shapes';

const DRAWINGS = {
  role:
    getCirclePath(10, 7.6, 3.9) +
    'M3.2 19.8c.2-3.7 3-6.2 6.6-6.2.7 0 1.4.1 2 .3M14 20.4l.45-2.5 4.45-4.45a1.45 1.45 0 0 1 2.05 2.05L16.5 19.95z',
  memory:
    'M12 5.6C11.3 3.9 8.7 3.6 7.7 5.3 5.8 5.2 4.6 7 5.2 8.6 3.3 9.6 3.2 12.1 4.6 13.2 4 15.2 5.4 17 7.3 17c.6 2.2 3.7 2.6 4.7.6zM12 5.6c.7-1.7 3.3-2 4.3-.3 1.9-.1 3.1 1.7 2.5 3.3 1.9 1 2 3.5.6 4.6.6 2-.8 3.8-2.7 3.8-.6 2.2-3.7 2.6-4.7.6zM8.3 9.3c1 0 1.7.6 1.8 1.5M15.7 9.3c-1 0-1.7.6-1.8 1.5M8 13.7c.8 0 1.4-.2 1.9-.7M16 13.7c-.8 0-1.4-.2-1.9-.7',
  voice: 'M3.5 10.5v3M6.9 7.5v9M10.3 4.5v15M13.7 8.5v7M17.1 6v12M20.5 10v4',
  persona: getCirclePath(12, 7.9, 4.1) + 'M4.4 20c.4-3.9 3.6-6.3 7.6-6.3s7.2 2.4 7.6 6.3',
  background:
    'M7.2 4.4h9.6a4 4 0 0 1 4 4v7.2a4 4 0 0 1-4 4H7.2a4 4 0 0 1-4-4V8.4a4 4 0 0 1 4-4zM3.6 16.6l3.7-3.3a1.6 1.6 0 0 1 2.2.1l2 2 3.2-3.7a1.6 1.6 0 0 1 2.4 0l3.4 3.9' +
    getCirclePath(8.6, 9.3, 0.6),
  bubble:
    'M4.6 15.6A8.5 8.5 0 1 1 8.3 19.4L4.9 20.2Q4 20.4 4.2 19.5zM8.6 12h.01M12 12h.01M15.4 12h.01',
  'read-receipt': 'M20.1 10.2A8.5 8.5 0 1 1 16.3 4.7M8.3 11.5l3.2 3.2L20.3 6',
  search: getCirclePath(10.8, 10.8, 6.9) + 'M16 16l4.2 4.2',
  response:
    'M10.4 3.7a3.2 3.2 0 0 1 3.2 0l4.3 2.5a3.2 3.2 0 0 1 1.6 2.8v5.9a3.2 3.2 0 0 1-1.6 2.8l-4.3 2.5a3.2 3.2 0 0 1-3.2 0l-4.3-2.5a3.2 3.2 0 0 1-1.6-2.8V9a3.2 3.2 0 0 1 1.6-2.8z' +
    getCirclePath(12, 12, 2.9),
  'memory-enhance':
    'M7.4 17V6.4a2.4 2.4 0 0 0-4.8 0v1.4h4.8M5 4h11.3a2.4 2.4 0 0 1 2.4 2.4v7.9M7.4 17a2.7 2.7 0 0 0 5.4.3v-1.2h8.6v1.2a2.7 2.7 0 0 1-2.7 2.7H10M11 8.5h4.2M11 12h4.2',
  pin: 'M5 4.2h14M12 20V8.6M7 13.2l5-4.8 5 4.8',
  block: getCirclePath(12, 12, 8.5) + 'M6.2 6.2l11.6 11.6',
  clear:
    'M14.2 9.8L19.8 4.2M9.2 8.8l6 6M9.2 8.8c-1.6 2-3.4 3.1-5.4 3.4 1 4.3 3.7 7 8 8 .3-2 1.4-3.8 3.4-5.4zM7.3 15.3l2-1.7',
  report:
    'M10.2 4.8a2.1 2.1 0 0 1 3.6 0l6.9 11.8a2.1 2.1 0 0 1-1.8 3.2H5.1a2.1 2.1 0 0 1-1.8-3.2zM12 9.5v4M12 16.6h.01',
  'dismiss-group':
    getCirclePath(9.8, 8, 3.7) +
    'M3.2 19.4c.2-3.6 2.9-5.9 6.6-5.9 1.2 0 2.3.3 3.2.7M15.6 4.6a3.7 3.7 0 0 1 1.5 6.5M15.4 15.4l4.8 4.8M20.2 15.4l-4.8 4.8',
};

export type ChatSettingIconName = keyof typeof DRAWINGS;

const DESTRUCTIVE_ACTIONS: readonly ChatSettingIconName[] = ['clear', 'report', 'dismiss-group'];

/** The icon of a row in a chat's settings. It is red for actions with serious consequences. */
export function ChatSettingIcon({ name }: { name: ChatSettingIconName }) {
  const isDestructive = DESTRUCTIVE_ACTIONS.includes(name);
  return (
    <Icon width={24} view={[24, 24]}>
      <Path
        d={DRAWINGS[name]}
        stroke={isDestructive ? '#FF7878' : '#FFC7DB'}
        strokeOpacity={isDestructive ? 0.6 : 1}
        strokeWidth={1.9}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
