/*
 * Draws a portrait of a conductor and four round pictures of the things one carries. Shapes are
 * painted in the order they are written, so the order of the paths is what puts the cap over the
 * head and the tie over the collar. The colours are written out in the markup and repeat those of
 * the welcome deck, so a change of palette has to be made in both places.
 */
import { drawing } from "backend/seed/compose";

/**
 * The box starts at 910, 90, not at zero, and the paths use the same coordinates. It fits the disc
 * exactly, 470 either side of 1380, which is also the middle line of the face and uniform. The
 * welcome deck shows it at the same 940 by 990, so it is moved but not scaled.
 */
export const conductor = drawing(
  [910, 90, 940, 990],
  `<circle cx="1380" cy="560" r="470" fill="#f9e3a4"/>
    <path d="M930 1080c10-190 130-270 300-290h300c170 20 290 100 300 290z" fill="#18305e"/>
    <path d="M1290 700h180v96l-90 116-90-116z" fill="#b9734a"/>
    <path d="M1236 786l54-30 90 150-66 76zM1524 786l-54-30-90 150 66 76z" fill="#fff"/>
    <path d="M1380 906l34 44-20 130h-28l-20-130z" fill="#e2503f"/>
    <path d="M1196 420h368v170a184 184 0 0 1-368 0z" fill="#d08c5f"/>
    <path d="M1196 470h-16a40 40 0 0 0 0 92h16zM1564 470h16a40 40 0 0 1 0 92h-16z" fill="#d08c5f"/>
    <circle cx="1306" cy="530" r="17" fill="#18305e"/>
    <circle cx="1454" cy="530" r="17" fill="#18305e"/>
    <path d="M1312 640a76 76 0 0 0 136 0z" fill="#fff"/>
    <path d="M1120 250c0-90 110-140 260-140s260 50 260 140l-64 120h-392z" fill="#18305e"/>
    <path d="M1184 356h392v74h-392z" fill="#e2503f"/>
    <path d="M1170 430h420c20 40-80 66-210 66s-230-26-210-66z" fill="#0d1c3b"/>
    <path d="M1388 236a62 62 0 1 0 56 88 50 50 0 0 1-56-88z" fill="#f4b43c"/>
    <circle cx="1150" cy="980" r="17" fill="#f4b43c"/>
    <circle cx="1610" cy="980" r="17" fill="#f4b43c"/>`,
);

/**
 * The disc touches all four sides of the square. The key's notch is painted in this same yellow to
 * look cut out, so the two colours must change together.
 */
const item = (markup: string) =>
  drawing([0, 0, 360, 360], `<circle cx="180" cy="180" r="180" fill="#f9e3a4"/>${markup}`);

/** What a conductor carries. */
export const kit = {
  key: item(`<g transform="rotate(-40 180 180)">
    <rect x="100" y="76" width="160" height="44" rx="22" fill="#e2503f"/>
    <path d="M164 120h32v110h-32z" fill="#18305e"/>
    <rect x="148" y="222" width="64" height="70" rx="10" fill="#18305e"/>
    <path d="M168 258h24v34h-24z" fill="#f9e3a4"/></g>`),
  torch: item(`<g transform="rotate(-35 180 180)">
    <path d="M226 142l92-40q26 78 0 156l-92-40z" fill="#fff"/>
    <rect x="56" y="152" width="136" height="56" rx="14" fill="#18305e"/>
    <path d="M176 152l30-18h24v92h-24l-30-18z" fill="#e2503f"/>
    <rect x="112" y="172" width="36" height="16" rx="8" fill="#f4b43c"/></g>`),
  whistle: item(`<circle cx="96" cy="146" r="24" fill="none" stroke="#e2503f" stroke-width="12"/>
    <path d="M160 128h40v22h26v-22h66v48l-62 16a70 70 0 1 1-70-64z" fill="#18305e"/>
    <circle cx="160" cy="198" r="26" fill="#a9d8ec"/>
    <path d="M206 102l-6-26m30 28 12-24" stroke="#e2503f" stroke-width="12" stroke-linecap="round"/>`),
  list: item(`<rect x="102" y="78" width="156" height="212" rx="16" fill="#18305e"/>
    <rect x="118" y="100" width="124" height="174" rx="6" fill="#fff"/>
    <rect x="146" y="64" width="68" height="46" rx="12" fill="#e2503f"/>
    <path d="M174 148h48m-48 44h48m-48 44h32" stroke="#a9d8ec" stroke-width="12" stroke-linecap="round"/>
    <path d="M134 148l9 9 14-18m-23 53 9 9 14-18" fill="none" stroke="#e2503f" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>`),
};
