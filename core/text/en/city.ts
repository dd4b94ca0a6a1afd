export const city = {
  'city.credit': 'City data: GeoNames (CC BY 4.0)',
  'city.matching': 'Matching cities',
  'city.region': '{region} · {country}',
} as const;
