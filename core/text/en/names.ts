// The 99 Names of Allah on the home.

export const names = {
  'names.credit': 'Names of Allah: drawn from the letters of Amiri (SIL Open Font License)',
  'names.dayPosition': 'Name of the day · {number} of 99',
  'names.label': 'NAME OF THE DAY',
  'names.position': 'Name {number} of 99',
  'names.writeAgain': 'Double-tap to see it written again',
} as const;
