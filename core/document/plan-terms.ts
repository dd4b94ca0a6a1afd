/** The paces of a khatmah, with the days each one takes. */
export const PLAN_GOALS = ['page', 'year', 'half', 'quarter', 'month'] as const;
export type PlanGoal = (typeof PLAN_GOALS)[number];
export const PLAN_GOAL_DAYS: Record<PlanGoal, number> = {
  page: 604,
  year: 365,
  half: 182,
  quarter: 91,
  month: 30,
};

/** When someone who reads at their own pace keeps time for it. */
export const PLAN_WHENS = ['any', 'fajr', 'dhuhr', 'asr', 'maghrib', 'isha', 'qiyam'] as const;
export type PlanWhen = (typeof PLAN_WHENS)[number];

/** The parts of a day that a logged sitting can fall in. */
export const PLAN_PERIODS = ['fajr', 'dhuhr', 'asr', 'maghrib', 'isha', 'morning', 'night', 'day'] as const;
export type PlanPeriodName = (typeof PLAN_PERIODS)[number];

export const PLANS_MAX = 4;
export const PLAN_HIST_MAX = 800;
export const PLAN_LOG_MAX = 200;
