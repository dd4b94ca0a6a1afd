import { at, part } from '@/core/document/parts';
import {
  ANIMATION_LEVELS,
  BRIGHTNESS_OPTIONS,
  CALLIGRAPHY_PALETTES,
  FOCUS_MINUTES_OPTIONS,
  TEXT_SIZES,
  TV_CLOCKS,
} from '@/core/document/terms';
import { forDevice, options, type RowsContext, type SettingsRow, toggle } from '@/core/settings/rows';
import { PLACES } from '@/core/stage/scenes';
import type { TextKey } from '@/core/text/en';

export function ambientRows(context: RowsContext): SettingsRow[] {
  const { t } = context.i18n;
  const say = (key: TextKey) => t(forDevice(context, key));
  const ambient = part('ambient');
  const mode = (id: string, kind: 'ayah' | 'names' | 'calendar') =>
    toggle({
      id,
      label: say(`settings.ambient.${kind}`),
      help: say(`settings.ambient.${kind}.help`),
      field: at(ambient, kind),
    });
  const scenes = PLACES.filter(({ reviewed }) => reviewed).map(({ id }) => id);
  return [
    mode('ambAyah', 'ayah'),
    mode('ambNames', 'names'),
    options({
      id: 'calligraphy',
      label: t('settings.ambient.calligraphy'),
      help: t('settings.ambient.calligraphy.help'),
      field: at(ambient, 'calligraphy'),
      offers: CALLIGRAPHY_PALETTES,
      text: (palette) => t(`settings.calligraphy.${palette}`),
      only: 'tv',
    }),
    mode('ambCalendar', 'calendar'),
    options({
      id: 'scene',
      label: t('settings.ambient.scene'),
      help: t('settings.ambient.scene.help'),
      field: at(ambient, 'scene'),
      offers: ['rotate', ...scenes] as const,
      text: (scene) => t(scene === 'rotate' ? 'settings.scene.rotate' : `place.${scene}`),
    }),
    options({
      id: 'focus',
      label: t('settings.ambient.focus'),
      help: t('settings.ambient.focus.help'),
      field: at(ambient, 'focusMinutes'),
      offers: FOCUS_MINUTES_OPTIONS,
      text: (minutes) => t('settings.minutesValue', { minutes }),
      only: 'tv',
    }),
    toggle({
      id: 'ambFalak',
      label: t('stage.settings.falak'),
      help: t('stage.settings.falak.help'),
      field: at(ambient, 'falak'),
      only: 'phone',
    }),
    toggle({
      id: 'railIqamah',
      label: t('home.times.railIqamah'),
      help: t('settingsR3.home.railIqamah.help'),
      field: at(ambient, 'railIqamah'),
      only: 'phone',
    }),
  ];
}

export function displayRows(context: RowsContext): SettingsRow[] {
  const { t } = context.i18n;
  const display = part('display');
  return [
    options({
      id: 'brightness',
      label: t('settings.display.brightness'),
      help: t('settings.display.brightness.help'),
      field: at(display, 'brightness'),
      offers: BRIGHTNESS_OPTIONS,
      text: (percent) => t('settings.percentValue', { percent }),
      only: 'tv',
    }),
    toggle({
      id: 'burnIn',
      label: t('settings.display.burnIn'),
      help: t('settings.display.burnIn.help'),
      field: at(display, 'burnIn'),
      only: 'tv',
    }),
    options({
      id: 'animation',
      label: t('settings.display.animation'),
      help: t('settings.display.animation.help'),
      field: at(display, 'animation'),
      offers: ANIMATION_LEVELS,
      text: (level) => t(`settings.animation.${level}`),
    }),
    options({
      id: 'textSize',
      label: t('settings.display.textSize'),
      help: t(forDevice(context, 'settings.display.textSize.help')),
      field: at(display, 'textSize'),
      offers: TEXT_SIZES,
      text: (size) => t(`settings.textSize.${size}`),
    }),
    toggle({
      id: 'contrastFocus',
      label: t('settings.display.contrastFocus'),
      help: t('settings.display.contrastFocus.help'),
      field: at(display, 'contrastFocus'),
      only: 'tv',
    }),
    options({
      id: 'clock',
      label: t('tvs.clock'),
      help: t('tvs.clock.help'),
      field: at(display, 'clock'),
      offers: TV_CLOCKS,
      text: (clock) => t(`tvs.clock.${clock}`),
      only: 'tv',
    }),
  ];
}
