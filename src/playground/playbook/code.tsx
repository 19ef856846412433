/*
 * Shows code with simple colouring and, on request, a button that copies it. The colouring splits
 * the text with one pattern and wraps the matches in spans, so the text itself stays unchanged.
 */
import { Button } from "components/kit/controls/button/views";
import { debounce } from "lib/async/debounce";
import { logger } from "lib/logging";
import { useEffect, useMemo, useState } from "react";
import type { View } from "views";
import "./code.css";

const log = logger("playground/playbook/code");
const COPIED_MS = 1000;

export const CopyButton: View<{ text: string; className?: string }> = ({ text, className }) => {
  const [copied, setCopied] = useState(false);
  // Memoized so that renders share one timer. Another click within the second starts the wait
  // anew, and unmounting cancels it.
  const resetLater = useMemo(() => debounce(() => setCopied(false), COPIED_MS), []);
  useEffect(() => resetLater.cancel, [resetLater]);

  async function copy(): Promise<void> {
    try {
      await navigator.clipboard.writeText(text);
      setCopied(true);
      resetLater();
    } catch (error) {
      log.warn("The clipboard refused the text", error);
    }
  }

  return (
    <Button className={["small copy-button", className]} aria-live="polite" onClick={copy}>
      {copied ? "Copied!" : "Copy"}
    </Button>
  );
};

/**
 * The outer group must stay the only capturing one: `split` then puts matches at odd indexes.
 * `return true` becomes "", "return", " ", "true", "", so 1 and 3 are coloured.
 */
const TOKEN =
  /(\/\/.*|"(?:[^"\\\n]|\\.)*"|<\/?[A-Za-z][\w.]*|\b(?:import|from|export|const|function|return|true|false)\b)/;

function tokenClass(token: string): string {
  if (token.startsWith("//")) return "code-comment";
  return token.startsWith('"') ? "code-text" : "code-word";
}

export const CodePreview: View<{ code: string; copy?: boolean }> = ({ code, copy }) => (
  <div className="code-preview">
    <pre>
      <code>
        {code.split(TOKEN).map((piece, index) =>
          index % 2 === 0 ? (
            piece
          ) : (
            <span key={index} className={tokenClass(piece)}>
              {piece}
            </span>
          ),
        )}
      </code>
    </pre>
    {copy && <CopyButton text={code} />}
  </div>
);
