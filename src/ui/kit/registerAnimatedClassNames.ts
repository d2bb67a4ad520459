// Empty on phones, where animated views support class names without registration. Browsers use
// `registerAnimatedClassNames.web.ts`.
export {};
