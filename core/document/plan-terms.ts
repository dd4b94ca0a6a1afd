// The choices and limits of reading plans.

/** The paces of a khatmah, and how many days each takes. */
export const PLAN_GOALS = ['page', 'year', 'half', 'quarter', 'month'] as const;
export type PlanGoal = (typeof PLAN_GOALS)[number];
export const PLAN_GOAL_DAYS: Record<PlanGoal, number> = {
  page: 604,
  year: 365,
  half: 182,
  quarter: 91,
  month: 30,
};

/** When a user who reads at their own pace wants to read. */
export const PLAN_WHENS = ['any', 'fajr', 'dhuhr', 'asr', 'maghrib', 'isha', 'qiyam'] as const;
export type PlanWhen = (typeof PLAN_WHENS)[number];

/** The parts of a day by which sittings are logged. */
export const PLAN_PERIODS = ['fajr', 'dhuhr', 'asr', 'maghrib', 'isha', 'morning', 'night', 'day'] as const;
export type PlanPeriodName = (typeof PLAN_PERIODS)[number];

export const PLANS_MAX = 4;
export const PLAN_HIST_MAX = 800;
export const PLAN_LOG_MAX = 200;
