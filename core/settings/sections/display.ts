import { settingsField, subfield } from '@/core/document/settings-fields';
import {
  ANIMATION_LEVELS,
  BRIGHTNESS_OPTIONS,
  CALLIGRAPHY_PALETTES,
  FOCUS_MINUTES_OPTIONS,
  TEXT_SIZES,
  TV_CLOCKS,
} from '@/core/document/terms';
import { choiceRow, forDevice, type RowsContext, type SettingsRow, toggleRow } from '@/core/settings/rows';
import { PLACES } from '@/core/stage/scenes';
import type { TextKey } from '@/core/text/en';

export function ambientRows(context: RowsContext): SettingsRow[] {
  const { t } = context.i18n;
  const say = (key: TextKey) => t(forDevice(context, key));
  const ambient = settingsField('ambient');
  const mode = (id: string, kind: 'ayah' | 'names' | 'calendar') =>
    toggleRow({
      id,
      label: say(`settings.ambient.${kind}`),
      help: say(`settings.ambient.${kind}.help`),
      field: subfield(ambient, kind),
    });
  const scenes = PLACES.filter(({ reviewed }) => reviewed).map(({ id }) => id);
  return [
    mode('ambAyah', 'ayah'),
    mode('ambNames', 'names'),
    choiceRow({
      id: 'calligraphy',
      label: t('settings.ambient.calligraphy'),
      help: t('settings.ambient.calligraphy.help'),
      field: subfield(ambient, 'calligraphy'),
      offers: CALLIGRAPHY_PALETTES,
      text: (palette) => t(`settings.calligraphy.${palette}`),
      only: 'tv',
    }),
    mode('ambCalendar', 'calendar'),
    choiceRow({
      id: 'scene',
      label: t('settings.ambient.scene'),
      help: t('settings.ambient.scene.help'),
      field: subfield(ambient, 'scene'),
      offers: ['rotate', ...scenes] as const,
      text: (scene) => t(scene === 'rotate' ? 'settings.scene.rotate' : `place.${scene}`),
    }),
    choiceRow({
      id: 'focus',
      label: t('settings.ambient.focus'),
      help: t('settings.ambient.focus.help'),
      field: subfield(ambient, 'focusMinutes'),
      offers: FOCUS_MINUTES_OPTIONS,
      text: (minutes) => t('settings.minutesValue', { minutes }),
      only: 'tv',
    }),
    toggleRow({
      id: 'ambFalak',
      label: t('stage.settings.falak'),
      help: t('stage.settings.falak.help'),
      field: subfield(ambient, 'falak'),
      only: 'phone',
    }),
    toggleRow({
      id: 'railIqamah',
      label: t('home.times.railIqamah'),
      help: t('settingsR3.home.railIqamah.help'),
      field: subfield(ambient, 'railIqamah'),
      only: 'phone',
    }),
  ];
}

export function displayRows(context: RowsContext): SettingsRow[] {
  const { t } = context.i18n;
  const display = settingsField('display');
  return [
    choiceRow({
      id: 'brightness',
      label: t('settings.display.brightness'),
      help: t('settings.display.brightness.help'),
      field: subfield(display, 'brightness'),
      offers: BRIGHTNESS_OPTIONS,
      text: (percent) => t('settings.percentValue', { percent }),
      only: 'tv',
    }),
    toggleRow({
      id: 'burnIn',
      label: t('settings.display.burnIn'),
      help: t('settings.display.burnIn.help'),
      field: subfield(display, 'burnIn'),
      only: 'tv',
    }),
    choiceRow({
      id: 'animation',
      label: t('settings.display.animation'),
      help: t('settings.display.animation.help'),
      field: subfield(display, 'animation'),
      offers: ANIMATION_LEVELS,
      text: (level) => t(`settings.animation.${level}`),
    }),
    choiceRow({
      id: 'textSize',
      label: t('settings.display.textSize'),
      help: t(forDevice(context, 'settings.display.textSize.help')),
      field: subfield(display, 'textSize'),
      offers: TEXT_SIZES,
      text: (size) => t(`settings.textSize.${size}`),
    }),
    toggleRow({
      id: 'contrastFocus',
      label: t('settings.display.contrastFocus'),
      help: t('settings.display.contrastFocus.help'),
      field: subfield(display, 'contrastFocus'),
      only: 'tv',
    }),
    choiceRow({
      id: 'clock',
      label: t('tvs.clock'),
      help: t('tvs.clock.help'),
      field: subfield(display, 'clock'),
      offers: TV_CLOCKS,
      text: (clock) => t(`tvs.clock.${clock}`),
      only: 'tv',
    }),
  ];
}
