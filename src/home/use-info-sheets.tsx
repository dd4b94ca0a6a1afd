import { useState } from 'react';
import type { HomeMasjid } from '@/core/home/masjid';
import type { NightSpan } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { SoundSheet } from '@/src/adhan/SoundSheet';
import { CalcSheet } from './CalcSheet';
import { ModesSheet } from './ModesSheet';
import { QiyamSheet } from './QiyamSheet';

type Props = { masjid: HomeMasjid; falakOk: boolean };

/** The sheets that open over the home: the stage's worlds, the adhan's sounds, the night prayer, the calculation. */
export function useInfoSheets({ masjid, falakOk }: Props) {
  const [modesOpen, setModesOpen] = useState(false);
  const [calcOpen, setCalcOpen] = useState(false);
  const [night, setNight] = useState<NightSpan | null>(null);
  const [sound, setSound] = useState<{ open: boolean; prayer?: FardPrayer }>({ open: false });
  return {
    openModes: () => setModesOpen(true),
    openCalc: () => setCalcOpen(true),
    openNight: setNight,
    openSound: (prayer?: FardPrayer) => setSound({ open: true, prayer }),
    sheets: (
      <>
        <ModesSheet open={modesOpen} onClose={() => setModesOpen(false)} falakOk={falakOk} />
        <SoundSheet
          open={sound.open}
          initialPrayer={sound.prayer}
          onClose={() => setSound({ ...sound, open: false })}
        />
        <QiyamSheet night={night} onClose={() => setNight(null)} />
        <CalcSheet
          open={calcOpen}
          onClose={() => setCalcOpen(false)}
          masjid={masjid.has && !masjid.prompt ? masjid.name : ''}
        />
      </>
    ),
  };
}
