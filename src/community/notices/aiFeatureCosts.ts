type FeatureCostRow = readonly [feature: string, amount: string, cost: string];

export const AI_FEATURE_COSTS_HEADER: FeatureCostRow = ['功能', '每次约消耗', '消耗'];

/**
 * The rows of the table that shows what each AI feature costs. "X" stands for a price that varies.
 */
export const AI_FEATURE_COSTS: readonly FeatureCostRow[] = [
  ['刷新社群混合动态', '5～7 则动态', '10 Pirra'],
  ['刷新单角色动态', '1～2 则动态', 'X Pirra'],
  ['刷新 NPC 动态', '4～5 则动态', 'X Pirra'],
  ['产生更多留言', '3～5 则留言', '5 Pirra'],
  ['发布后自动产生留言', '3～5 则留言', 'X Pirra'],
];
