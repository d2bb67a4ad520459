export { MomentsTab } from './feed/MomentsTab';
