// Word processors, spreadsheets and mail programs write lists, empty lines and cells in ways of their own. Here they
// are brought to the elements that say the same.

const BLOCKS = "p, div, ul, ol, table, blockquote, pre, h1, h2, h3, h4, h5, h6, hr";
/** A break in these ends a line; elsewhere one that stands alone is an empty line. */
const LINES = "p, li, td, th, pre, h1, h2, h3, h4, h5, h6";
const SIGN = '[style*="mso-list:Ignore" i]';

/** Blanks between elements, and the comments that mark a selection. */
function isEmptyNode(node: Node): boolean {
  return node.nodeType === Node.COMMENT_NODE || (node.nodeType === Node.TEXT_NODE && !node.textContent?.trim());
}

function neighbour(node: Node, side: "previousSibling" | "nextSibling"): Node | null {
  const next = node[side];
  return next && isEmptyNode(next) ? neighbour(next, side) : next;
}

function readEmptyLines(body: HTMLElement): void {
  for (const end of body.querySelectorAll(".Apple-interchange-newline")) end.remove();
  for (const line of body.querySelectorAll("p")) if (line.textContent === "\u00a0") line.innerHTML = "<br>";
  for (const lineBreak of body.querySelectorAll("br")) {
    const around = [neighbour(lineBreak, "previousSibling"), neighbour(lineBreak, "nextSibling")];
    const isAlone = around.every((node) => !node || (node instanceof Element && node.matches(`br, ${BLOCKS}`)));
    const isBetween = around.some(Boolean) || lineBreak.parentElement?.matches("body, div, blockquote");
    if (!isAlone || !isBetween || lineBreak.closest(LINES)) continue;
    const line = body.ownerDocument.createElement("p");
    lineBreak.replaceWith(line);
    line.append(lineBreak);
  }
}

/** Word's are paragraphs with a level, and their sign is text. */
function readLists(body: HTMLElement): void {
  const { ownerDocument } = body;
  let lists: readonly HTMLElement[] = [];
  for (const paragraph of body.querySelectorAll<HTMLElement>('[style*="mso-list:" i]')) {
    const level = /mso-list:\s*\S+\s+level(\d)/i.exec(paragraph.getAttribute("style") ?? "")?.[1];
    if (!level) continue;
    const sign = paragraph.querySelector(SIGN);
    const number = /^\(?(\w+)[.)]/.exec(sign?.textContent.trim() ?? "")?.[1];
    sign?.remove();
    if (neighbour(paragraph, "previousSibling") !== lists[0]) lists = [];
    const depth = Math.min(Number(level), lists.length + 1);
    const tag = number ? "ol" : "ul";
    let list = lists[depth - 1];
    if (list?.localName !== tag) {
      list = ownerDocument.createElement(tag);
      if (Number(number) > 1) list.setAttribute("start", String(number));
      const above = lists[depth - 2]?.lastElementChild;
      if (above) above.append(list);
      else paragraph.before(list);
    }
    lists = [...lists.slice(0, depth - 1), list];
    const item = ownerDocument.createElement("li");
    list.append(item);
    item.append(paragraph);
  }
  // Online documents write them between the items.
  for (const list of body.querySelectorAll(":is(ul, ol) > :is(ul, ol)")) list.previousElementSibling?.append(list);
  // In the browser its lists are flat.
  for (const item of body.querySelectorAll<HTMLElement>("li[data-aria-level]"))
    item.classList.add(`indent-${Number(item.dataset.ariaLevel) - 1}`);
}

/** Cells have no place in a text: a row is a line, and a blank keeps its words apart. */
function readRows(body: HTMLElement): void {
  for (const part of body.querySelectorAll("table, colgroup, thead, tbody, tfoot, tr"))
    for (const node of [...part.childNodes]) if (isEmptyNode(node)) node.remove();
  for (const cell of body.querySelectorAll("td, th")) {
    for (const block of cell.querySelectorAll("p, div")) block.replaceWith(...block.childNodes, " ");
    if (cell.nextElementSibling) cell.append(" ");
  }
}

export function tidyForeignMarkup(body: HTMLElement): void {
  for (const element of body.querySelectorAll<HTMLElement>("font[color]"))
    element.style.color ||= element.getAttribute("color") ?? "";
  // Around everything, and not bold.
  for (const wrapper of body.querySelectorAll('b[id^="docs-internal-guid"]'))
    wrapper.replaceWith(...wrapper.childNodes);
  readLists(body);
  readRows(body);
  readEmptyLines(body);
}

/** Parsed inertly; the style sheet stays, since some programs keep all looks in it. */
export function tidyForeignHtml(html: string): string {
  const page = new DOMParser().parseFromString(html, "text/html");
  tidyForeignMarkup(page.body);
  return [...page.head.querySelectorAll("style")].map((style) => style.outerHTML).join("") + page.body.innerHTML;
}
