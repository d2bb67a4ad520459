import { bar } from '../shapes';
import { ActiveTabIcon, InactiveTabIcon, type TabDrawing } from './TabIcon';

const face: TabDrawing = {
  outline: 'M14 5.5c6.6 0 10 3 10 8.5s-3.4 8.5-10 8.5S4 19.5 4 14s3.4-8.5 10-8.5z',
  innerShapes: bar(9.2, 13.5, 11, 13.5, 2) + bar(17, 13.5, 18.8, 13.5, 2),
};

/** A smiling face icon for the tab with the user's profile. */
export const Me = () => <InactiveTabIcon {...face} />;
export const MeActive = () => <ActiveTabIcon {...face} />;
