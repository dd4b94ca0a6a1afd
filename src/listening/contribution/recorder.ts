import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { log } from '@/core/document/log';
import { pcm16, wavHeader } from '@/core/listening/contribution/archive';
import { CONSENT_VERSION } from '@/core/listening/contribution/manifest';
import type { ContributionMeta } from '@/core/listening/contribution/meta';
import type { Recorder } from '@/core/listening/listener';
import { MODEL_VERSION } from '@/core/listening/model';
import { SAMPLE_RATE } from '@/core/listening/resampler';
import type { Portion } from '@/core/quran/units';
import { appVersion } from '@/src/platform/app-version';
import { deviceFacts } from '@/src/platform/device-facts';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { randomBytes } from '@/src/platform/random';
import { t } from '@/src/state/texts';
import { toast } from '@/src/state/toast';
import { contributor } from './contributor';
import { RECORDINGS, recordingFile } from './folder';

/** Sound is saved in pieces of ten seconds, which are joined at the end. */
const PIECE_SAMPLES = 10 * SAMPLE_RATE;

/** The ids of recordings that are still being written. */
export const unfinishedRecordings = new Set<string>();

/** Records one check: its sound, the listener's events, and the moments that the reciter marked. */
export class ContributionRecorder implements Recorder {
  readonly id = bytesToHex(randomBytes(6));
  private readonly startedAt = new Date();
  private readonly events: string[] = [];
  private readonly marks: number[] = [];
  private piece: Uint8Array[] = [];
  private pieceSamples = 0;
  private readonly pieces: FilePath[] = [];
  private samples = 0;
  private writing: Promise<void> = Promise.resolve();
  private failed = false;

  constructor(private readonly range: Portion) {
    unfinishedRecordings.add(this.id);
  }

  tap = (samples: Float32Array) => {
    if (this.failed) return;
    this.piece.push(pcm16(samples));
    this.pieceSamples += samples.length;
    if (this.pieceSamples >= PIECE_SAMPLES) this.writePiece();
  };

  sink = ({ t, kind, data }: Parameters<Recorder['sink']>[0]) => {
    this.events.push(JSON.stringify({ t: rounded(t, 2), kind, ...data }));
  };

  mark(t: number) {
    this.marks.push(rounded(t, 1));
    this.events.push(JSON.stringify({ t: rounded(t, 2), kind: 'mark' }));
  }

  /** Saves the recording and returns its id. Null if it is too short, can't be saved, or the invite has expired. */
  async finish(): Promise<string | null> {
    const invite = contributor.invited();
    this.writePiece();
    await this.writing;
    if (!invite || this.samples < SAMPLE_RATE) {
      if (this.failed) this.giveUp();
      else this.discard();
      return null;
    }
    try {
      const sound = await Promise.all(this.pieces.map((piece) => files.readBytes(piece)));
      const wav = concatBytes(
        wavHeader(this.samples, SAMPLE_RATE),
        ...sound.map((bytes) => bytes ?? new Uint8Array()),
      );
      await files.writeBytes(recordingFile(this.id, 'audio.wav'), wav as Uint8Array<ArrayBuffer>);
      files.writeText(recordingFile(this.id, 'events.jsonl'), `${this.events.join('\n')}\n`);
      writeMeta(this.meta(invite.contributorId));
      for (const piece of this.pieces) files.remove(piece);
      unfinishedRecordings.delete(this.id);
      log('contrib-saved', { id: this.id, seconds: this.samples / SAMPLE_RATE, failed: this.failed });
      return this.id;
    } catch (error) {
      log('contrib-save-error', error);
      this.giveUp();
      return null;
    }
  }

  /** Deletes the recording when the phone is full, and tells the user. */
  giveUp() {
    toast(t('contribR2.notKept'));
    this.discard();
  }

  discard() {
    this.failed = true;
    unfinishedRecordings.delete(this.id);
    try {
      files.remove(`${RECORDINGS}/${this.id}`);
    } catch (error) {
      log('contrib-discard-error', error);
    }
  }

  private writePiece() {
    const { piece, pieceSamples } = this;
    if (pieceSamples === 0) return;
    this.piece = [];
    this.pieceSamples = 0;
    const path = recordingFile(this.id, `sound-${this.pieces.length}.pcm`);
    this.pieces.push(path);
    this.writing = this.writing.then(async () => {
      if (this.failed) return;
      try {
        await files.writeBytes(path, concatBytes(...piece) as Uint8Array<ArrayBuffer>);
        this.samples += pieceSamples;
      } catch (error) {
        this.failed = true;
        log('contrib-write-error', error);
      }
    });
  }

  private meta(contributorId: string): ContributionMeta {
    const { consentAt, about } = contributor.read();
    return {
      id: this.id,
      contributorId,
      createdAt: this.startedAt.toISOString(),
      consent: {
        version: CONSENT_VERSION,
        acceptedAt: new Date(consentAt ?? this.startedAt).toISOString(),
        adult: true,
        ownVoice: true,
        scope: 'train',
      },
      range: { ...this.range, textLayer: 'ar' },
      app: { version: appVersion.name, modelPack: `sorune/${MODEL_VERSION}` },
      device: deviceFacts(),
      about: { ...about, mic: 'built-in' },
      audio: {
        file: 'audio.wav',
        sampleRate: SAMPLE_RATE,
        channels: 1,
        bits: 16,
        seconds: rounded(this.samples / SAMPLE_RATE, 1),
      },
      events: { file: 'events.jsonl', count: this.events.length },
      marks: this.marks,
    };
  }
}

export const writeMeta = (meta: ContributionMeta) =>
  files.writeText(recordingFile(meta.id, 'contribution.json'), JSON.stringify(meta, null, 2));

const rounded = (value: number, digits: number) => Number(value.toFixed(digits));
