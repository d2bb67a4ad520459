import { bar } from '../shapes';
import { ActiveTabIcon, InactiveTabIcon, type TabDrawing } from './TabIcon';

const card: TabDrawing = {
  outline:
    'M10.5 5h7a5.5 5.5 0 0 1 5.5 5.5v7a5.5 5.5 0 0 1-5.5 5.5h-7A5.5 5.5 0 0 1 5 17.5v-7A5.5 5.5 0 0 1 10.5 5z',
  innerShapes: bar(10.2, 10.8, 16.2, 10.8, 2) + bar(10.2, 14.8, 13.2, 14.8, 2),
};

/** An icon with two lines of text on a card, for the tab with the feed. */
export const Find = () => <InactiveTabIcon {...card} />;
export const FindActive = () => <ActiveTabIcon {...card} />;
