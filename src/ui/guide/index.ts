export * from './arrows';
export { CopilotProvider, useCopilot } from './CopilotProvider';
export { CopilotStep } from './CopilotStep';
export type { GuideType, HighlightInfo } from './steps';
export { EditContactTutorial, MomentsTutorial } from './tutorials';
export { useCopilotStart, useGuideWouldShow } from './useCopilotStart';
