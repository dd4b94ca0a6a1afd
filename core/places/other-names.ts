import { fold } from '@/core/text/fold';

/** Cities by what people of other tongues call them, where the list knows one name only. */
export const OTHER_NAMES = {
  'Mecca sa': 'makkah, makka, mekka, mekkah, mekke',
  'Medina sa': 'madinah, madina, medinah, medine',
  Jerusalem: 'quds, bayt al maqdis, baitul maqdis, yerushalayim',
  Cairo: 'qahirah, qahira, kairo, kahire, le caire',
  Alexandria: 'iskandariyah, iskandariya',
  Damascus: 'dimashq, sham, damaskus',
  Aleppo: 'halab, halep',
  Beirut: 'bayrut, beyrouth',
  Hebron: 'khalil',
  Gaza: 'ghazzah, ghaza, gazze',
  Riyadh: 'riad, riyad',
  Jeddah: 'jiddah, dschidda, djeddah, cidde',
  'Kuwait City': 'kuwait, kuweit',
  Doha: 'dawhah, dauha',
  Muscat: 'masqat, maskat',
  Dubai: 'dubayy, dubay',
  'Abu Dhabi': 'abu zaby, abu dabi',
  Isfahan: 'esfahan, ispahan',
  Mashhad: 'meshed, mashad',
  Casablanca: 'dar al bayda, dar el beida',
  'Fès ma': 'fez, fas',
  Algiers: 'alger, algier, jazair, djazair',
  'Tripoli ly': 'tarabulus, tripolis',
  Mogadishu: 'muqdisho',
  Zanzibar: 'unguja',
  Istanbul: 'constantinople, stambul',
  Ankara: 'angora',
  Sarajevo: 'sarayevo, saraybosna',
  Skopje: 'uskup, shkup',
  Thessaloniki: 'selanik, salonica',
  Nicosia: 'lefkosa',
  Tbilisi: 'tiflis',
  Yerevan: 'erivan',
  Baku: 'baki',
  Kazan: 'qazan',
  Bukhara: 'buxoro, bukhoro',
  Faisalabad: 'lyallpur',
  Mumbai: 'bombay',
  Kolkata: 'calcutta, kalkutta',
  Chennai: 'madras',
  Bengaluru: 'bangalore',
  Dhaka: 'dacca',
  Yangon: 'rangoon',
  'Ho Chi Minh City': 'saigon',
  Beijing: 'peking',
  Singapore: 'singapur',
  Jakarta: 'djakarta',
  Yogyakarta: 'jogjakarta, jogja',
  Makassar: 'ujung pandang',
  Kyiv: 'kiev, kiew',
  Moscow: 'moskva, moskau',
  'Saint Petersburg': 'st petersburg, sankt petersburg, sankt peterburg, leningrad',
  Warsaw: 'warszawa, warschau',
  Prague: 'praha, prag',
  Vienna: 'wien',
  'Munich de': 'munchen, muenchen',
  'Köln de': 'cologne',
  'Göteborg se': 'gothenburg',
  Copenhagen: 'kobenhavn, kopenhagen',
  Brussels: 'bruxelles, brussel',
  'The Hague': 'den haag, hague',
  'Genève ch': 'geneva, genf',
  'Rome it': 'roma, rom',
  'Athens gr': 'athina, athen',
  Bucharest: 'bucuresti',
  'New York City': 'nyc',
  'Mexico City': 'ciudad de mexico',
} as const;

/** Arabic ones and those of the great languages: people write them or leave them out. */
const ARTICLES = /^(al|ar|as|ash|ad|an|at|az|el|la|le|les|los|the) /;

export const withoutArticle = (folded: string): string => folded.replace(ARTICLES, '');

const cityByName = new Map(
  Object.entries(OTHER_NAMES).flatMap(([city, names]) =>
    names.split(', ').map((name) => [withoutArticle(fold(name)), city] as const),
  ),
);

/** What the list calls the city that is known by this other name. */
export const listedName = (text: string): string | undefined => cityByName.get(withoutArticle(fold(text)));
