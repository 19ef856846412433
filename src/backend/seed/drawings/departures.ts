/*
 * Draws a departure board as one picture and wraps the same markup in a small page, so the
 * thumbnail and the embed can't drift apart.
 */
import { drawing } from "backend/seed/compose";

/**
 * The times and places repeat the trains of the winter timetable by hand, so a change there has to
 * be made here as well.
 */
const departures = [
  ["19:15", "Inch", "Gone"],
  ["20:40", "Port Ansel", "Boarding"],
  ["21:30", "Saltby", "On time"],
  ["22:15", "North Quay", "On time"],
  ["23:30", "Ember Moor", "On time"],
] as const;

/**
 * Baselines are 100 apart, from 210 to 610 on a board 680 high.
 */
function row([time, to, state]: (typeof departures)[number], index: number): string {
  const y = 210 + index * 100;
  // A new state needs a colour here.
  const fill = { Gone: "#70759c", Boarding: "#c9ec5b", "On time": "#f7f4ee" }[state];
  return `<path d="M60 ${y - 64}h960" stroke="#33385e" stroke-width="2"/>
    <g fill="${fill}"><text x="60" y="${y}">${time}</text><text x="270" y="${y}">${to}</text>
    <text x="1020" y="${y}" text-anchor="end">${state}</text></g>`;
}

/** The station's board, for an embed that needs no network: the page, and its picture for thumbnails. */
export const departureBoard = drawing(
  [0, 0, 1080, 680],
  `<path d="M0 0h1080v680H0z" fill="#1b1f3b"/>
  <g font-family="Menlo, Consolas, 'DejaVu Sans Mono', monospace" font-size="44">
    <text x="60" y="100" fill="#ff9db8" font-weight="700">Hallow Hill, departures</text>${departures.map(row).join("")}
  </g>`,
);

export const departuresPage = `<!doctype html><html lang="en"><meta charset="utf-8"><title>Departures</title>
<style>body { margin: 0; background: #1b1f3b } svg { display: block; width: 100vw; height: 100vh }</style>
${departureBoard.svg}</html>`;
