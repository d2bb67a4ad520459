export * from './arrows';
export { CopilotProvider, useCopilot } from './CopilotProvider';
export { CopilotStep } from './CopilotStep';
export type { HighlightInfo } from './copilotControls';
export { useCopilotStart } from './useCopilotStart';
