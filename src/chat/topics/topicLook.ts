/** The topics look the same in both schemes. */
export const TOPIC_COLORS = {
  title: '#703446',
  text: '#703346',
  back: '#3A2E2E90',
} as const;

/** Behind the page, and behind an opened topic. */
export const topicGround = require('../../../assets/images/top-list-bcg.png') as number;
