// Names of the background pictures.

export const place = {
  'place.black-hole': 'Black hole',
  'place.coast-domes': 'Domes on the coast',
  'place.earth-dawn': 'Earth at dawn',
  'place.lake-mosque': 'Mosque on the lake',
  'place.mars-sunset': 'Sunset on Mars',
  'place.milky-way': 'Milky Way over the desert',
  'place.misty-valley': 'Misty valley',
  'place.nebula': 'Nebula pillars',
  'place.orion-eso': 'Orion Nebula',
  'place.orion-nebula': 'Orion Nebula (painted)',
  'place.ring-galaxy': 'Ring galaxy',
  'place.solar-eclipse': 'Total solar eclipse',
  'place.spiral-galaxy': 'Spiral galaxy',
} as const;
