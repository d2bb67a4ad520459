import { getCirclePath } from '../shapes';
import { ActiveTabIcon, InactiveTabIcon, type TabDrawing } from './TabIcon';

const bubble: TabDrawing = {
  outline: 'M5.2 18.75A10 10 0 1 1 9.5 22.93L5.1 23.9Q4 24.1 4.25 23z',
  innerShapes: [9.5, 14, 18.5].map((x) => getCirclePath(x, 14, 1.3)).join(''),
};

/** The icon of the tab with the chats. `ChatActive` is shown while this tab is open. */
export const Chat = () => <InactiveTabIcon {...bubble} />;
export const ChatActive = () => <ActiveTabIcon {...bubble} />;
