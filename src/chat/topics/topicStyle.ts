/** The colours of topics, which are the same in light and dark mode. */
export const TOPIC_COLORS = {
  title: '#703446',
  text: '#703346',
  back: '#3A2E2E90',
} as const;

/** The background image of the page and of an open topic. */
export const topicBackground = require('../../../assets/images/top-list-bcg.png') as number;
