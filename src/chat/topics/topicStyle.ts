/** The colours of topics. They are the same in light and dark mode. */
export const TOPIC_COLORS = {
  title: '#703446',
  text: '#703346',
  back: '#3A2E2E90',
} as const;

/** The colours of topics for components that only accept class names. */
export const TOPIC_COLOR_CLASSES = {
  tag: 'text-[#703446]/60',
  activeTag: 'bg-[#FE6F9E]',
  emptyState: 'text-[#703346]',
} as const;

export const topicBackgroundImage = require('../../../assets/images/top-list-bcg.png') as number;
