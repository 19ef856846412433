/*
 * Measures a stream's loudness ten times a second and draws it as a bar. listenTo samples through
 * Web Audio, the hook turns decibels into a level, and the component hands that to CSS as a
 * variable.
 */
import { SvgIcon } from "components/kit/icon/views";
import { useEventCallback } from "headless/refs";
import { clamp } from "lib/number";
import { SECOND } from "lib/time";
import { useEffect, useState } from "react";
import type { Style, View } from "views";

const SAMPLE_MS = 100;
const SILENCE_MS = 6 * SECOND;
/** dB below which it is the room, not a voice. */
const SPEECH_DB = -55;

/** Calls back with the loudness in dB, until it is stopped. */
function listenTo(stream: MediaStream, hear: (decibels: number) => void): () => void {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(samples);
    // Ten times the logarithm of the mean square: a steady 0.1 gives 0.01, so -20 dB. Pure zeros
    // give minus infinity, which counts as silence.
    hear(10 * Math.log10(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length));
  }, SAMPLE_MS);
  return () => {
    clearInterval(timer);
    void context.close();
  };
}

/** 0..1; calls back when nobody has spoken in the first six seconds. */
export function useMicrophoneLevel(stream: MediaStream | undefined, onSilence?: () => void): number {
  const [level, setLevel] = useState(0);
  // Keeps the effect from restarting, and the six seconds with it, when a render passes a new
  // onSilence.
  const silent = useEventCallback(() => onSilence?.());
  useEffect(() => {
    if (!stream) return;
    const timer = setTimeout(silent, SILENCE_MS);
    const stop = listenTo(stream, (decibels) => {
      const speaking = decibels > SPEECH_DB;
      // The first speech cancels the report for good; later silence isn't reported for this
      // stream.
      if (speaking) clearTimeout(timer);
      // Rounded to tenths: -40 dB gives 0.6, while anything at or below the threshold gives 0.
      setLevel(speaking ? clamp(Math.round((100 + decibels) / 10) / 10, 0, 1) : 0);
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [stream, silent]);
  return level;
}

export const MicrophoneLevel: View<{ stream?: MediaStream; onSilence?: () => void }> = ({ stream, onSilence }) => (
  <span className="microphone-icon--wrapper">
    <i className="microphone-icon--volume-bar" style={{ "--level": useMicrophoneLevel(stream, onSilence) } as Style} />
    <SvgIcon name="audio" />
  </span>
);
