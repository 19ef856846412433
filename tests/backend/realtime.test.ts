/*
 * Checks the realtime channels from both ends: `listen` opens a window with the Pusher client and
 * records what it hears, while `connect` opens a bare WebSocket for frames and silences that the
 * client library wouldn't produce. Changes are made through the ordinary HTTP calls of mara and
 * petra, and the tests then wait for the events these cause. Since events arrive at their own
 * pace, expectations are retried through `eventually`. Each test makes its own deck, so its
 * document channels are its own, and connections are closed when the test ends.
 */
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import type { ObjectMap } from "api/objects";
import { type ChannelName, channelName } from "api/realtime";
import { id } from "model/entities/fixtures";
import Pusher from "pusher-js";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { PATIENCE_MS } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { expect, it, onTestFinished, vi } from "vitest";
import { WebSocket } from "ws";

let backend: TestBackend;
let mara: Writer;
let petra: Writer;

shareInTests(
  async () => {
    backend = await startBackend();
    [mara, petra] = await Promise.all([Writer.signIn(backend, "mara"), Writer.signIn(backend, "petra")]);
  },
  () => backend.stop(),
);

/**
 * Runs the check every 20 ms until it no longer throws or rejects, and fails with its last error
 * once the patience is used up. The check may run many times, so it must bear repetition.
 */
const eventually = <Result>(check: () => Result) => vi.waitFor(check, { timeout: PATIENCE_MS, interval: 20 });

/** A window with the ordinary client library, and all that it hears on the channel. */
async function listen({ client }: Writer, name: ChannelName, clientId: string = randomUUID()) {
  const pusher = new Pusher("local", {
    cluster: "local",
    wsHost: "localhost",
    wsPort: Number(new URL(backend.url).port),
    wsPath: "/realtime",
    forceTLS: false,
    enabledTransports: ["ws"],
    channelAuthorization: {
      // The signature is made for this socket, channel and client id together. A refused call is
      // handed to the library as an error, which it turns into `subscription_error` on the
      // channel.
      customHandler: ({ socketId }, done) =>
        void client.call("/authorize-channel", { channelName: name, clientId, socketId }).then(
          (auth) => done(null, auth),
          (error) => done(error, null),
        ),
    },
  });
  onTestFinished(() => pusher.disconnect());
  const channel = pusher.subscribe(name);
  const heard: [event: string, data: unknown][] = [];
  // Bound in the same turn as `subscribe`, before any answer can arrive, so nothing is missed.
  // `events` shortens the library's own names, while `heard` keeps the `pusher:` prefix.
  channel.bind_global((event: string, data: unknown) => heard.push([event, data]));
  await eventually(() => expect(heard).not.toEqual([]));
  return { pusher, channel, clientId, heard, events: () => heard.map(([event]) => event.replace("pusher:", "")) };
}

/** A bare socket, as of a page that has no time to answer; without `autoPong` nothing answers for it either. */
async function connect(options?: { autoPong: boolean }) {
  const socket = new WebSocket(`${backend.url.replace("http", "ws")}/realtime/app/local?protocol=7`, options);
  onTestFinished(() => socket.terminate());
  const frames: { event: string; data: string }[] = [];
  socket.on("message", (message) => frames.push(JSON.parse(String(message))));
  // The backend speaks first and tells the socket its id. The listener that fills `frames` was
  // added before this wait, so the frame is already there when it ends.
  await once(socket, "message");
  // The `data` of a frame is itself JSON in a string, hence a second parse after the one in the
  // listener.
  const socketId: string = JSON.parse(frames[0]?.data ?? "").socket_id;
  async function subscribe(data: object): Promise<string | undefined> {
    // Empties the array that the listener goes on filling, so that the answer to an earlier
    // attempt isn't taken for this one's.
    frames.length = 0;
    socket.send(JSON.stringify({ event: "pusher:subscribe", data }));
    // Matches both `pusher_internal:subscription_succeeded` and `pusher:subscription_error`.
    const answer = () => frames.find(({ event }) => event.includes("subscription"))?.event;
    await eventually(() => expect(answer()).toBeDefined());
    return answer();
  }
  return { socket, socketId, subscribe };
}

it("tells everyone of transactions, renames and objects, and passes the operator's announcements on", async () => {
  const { documentId, direntId, dirent } = await mara.createDeck();
  const document = await listen(mara, channelName(["document-manager", documentId]));
  const objects = await listen(mara, channelName(["object-manager", ...workspace]));
  const global = await listen(petra, "global");
  await mara.push(documentId, [setOp(id(1001), "opacity", 1)]);
  const version = await mara.set(workspace, "dirent", direntId, { ...dirent, name: "Renamed" });
  await backend.command("announce", "private-objects");
  // The first entry is the subscription itself. The transaction and the rename are each told on
  // the document's channel, both with version 2, while the objects' channel carries the version
  // that `set` returned.
  await eventually(() => {
    expect(document.heard.slice(1)).toEqual([
      ["update", { version: 2 }],
      ["update", { version: 2 }],
    ]);
    expect(objects.heard).toContainEqual(["update", { version }]);
    expect(global.heard).toContainEqual(["prefix-update", { prefix: "private-objects" }]);
  });
});

it("shows members to each other under the backend's names, and takes who loses the right off every channel", async () => {
  const { documentId } = await mara.createDeck();
  const presence = channelName(["presence-manager", "document", documentId]);
  expect((await listen(petra, presence)).events()).toEqual(["subscription_error"]);
  const link = await mara.share(documentId, demoPeople.petra.email, "view");
  const hers = await listen(mara, presence);
  // Petra has the right to view by now, but this client id already belongs to mara's window, so
  // she can't appear under it.
  expect((await listen(petra, presence, hers.clientId)).events()).toEqual(["subscription_error"]);
  const guest = await listen(petra, presence);
  const updates = await listen(petra, channelName(["document-manager", documentId]));
  // What a drag shows is drawn on her canvas, so it takes the right to edit.
  guest.channel.trigger("client-change", { eventId: 1, data: { live: true, transient: { [id(1001)]: {} } } });
  await eventually(() => expect(hers.events()).toEqual(["subscription_succeeded", "member_added", "client-change"]));
  // Petra may only view, so `transient` is taken out of her event and the rest is passed on.
  expect(hers.heard[2]?.[1]).toEqual({ eventId: 1, data: { live: true } });
  expect(hers.heard[1]?.[1]).toMatchObject({
    id: guest.clientId,
    info: { displayName: "Petra Novak", editorId: petra.editorId },
  });

  await mara.client.call("/revoke-share-link", link);
  await eventually(() => expect(hers.events().at(-1)).toBe("member_removed"));
  // Pushed after the revocation has taken effect. Petra's other channel must have ended with an
  // error too, and this new version must not reach her there.
  await mara.push(documentId, [setOp(id(1001), "opacity", 1)]);
  await eventually(() => expect(updates.events()).toEqual(["subscription_succeeded", "subscription_error"]));
  expect(updates.heard).not.toContainEqual(["update", { version: 2 }]);
});

it("tells those who are there, and who comes later, of somebody's new picture", async () => {
  const channel = channelName(["presence-manager", "document", (await mara.createDeck()).documentId]);
  const { clientId } = await listen(mara, channel);
  const keyspace = ["editor", mara.client.personalEditorId] as const;
  const witness = await listen(mara, channel);
  // Takes the one record with its key, so that the write below replaces it with everything but the
  // picture unchanged.
  const [infoId = "", info] = Object.entries(await mara.live(keyspace, "user-info"))[0] ?? [];
  const picture = `https://pictures.example/${randomUUID()}`;
  await mara.write(keyspace, { [infoId]: { data: { ...info, picture }, meta: { type: "user-info" } } } as ObjectMap);
  // A changed picture is told as the same member being added again, under the client id of the
  // window that was there first.
  const added = ["pusher:member_added", { id: clientId, info: expect.objectContaining({ clientId, picture }) }];
  await eventually(() => expect(witness.heard).toContainEqual(added));
  // The first event of a later window carries the member list, which has to hold the new picture
  // already.
  const [[, list] = []] = (await listen(mara, channel)).heard;
  expect(list).toMatchObject({ members: { [clientId]: { picture } } });
});

it("has the others greet a window again that comes back before its old connection is found dead", async () => {
  const channel = channelName(["presence-manager", "document", (await mara.createDeck()).documentId]);
  const stays = await listen(mara, channel);
  const { clientId } = await listen(mara, channel);
  // The same client id on a second connection while the first is still open. For `stays` this
  // makes a second `member_added` with no removal between them, and that is what prompts a new
  // greeting.
  const back = await listen(mara, channel, clientId);
  await eventually(() => expect(stays.events()).toEqual(["subscription_succeeded", "member_added", "member_added"]));
  stays.channel.trigger("client-change", { eventId: 1, data: { live: true } });
  await eventually(() => expect(back.events()).toEqual(["subscription_succeeded", "client-change"]));
});

it("takes a signature only for its connection, channel and member, and only while the right lasts", async () => {
  const { documentId } = await mara.createDeck();
  const link = await mara.share(documentId, demoPeople.petra.email, "view");
  const channel = channelName(["presence-manager", "slide", [documentId, id(1000)]]);
  const [own, other] = [await connect(), await connect()];
  const authorize = (name: ChannelName) =>
    petra.client.call("/authorize-channel", { channelName: name, clientId: randomUUID(), socketId: own.socketId });
  // This one signature serves all the attempts below. Each refused attempt changes a single thing:
  // the connection, the channel or the member's data. The unchanged one is then accepted, which
  // shows that the signature itself was good.
  const auth = await authorize(channel);
  expect(await statusOf(authorize(channelName(["object-manager", ...mara.vspace])))).toBe(403);
  const refused = "pusher:subscription_error";
  expect(await other.subscribe({ ...auth, channel })).toBe(refused);
  expect(await own.subscribe({ ...auth, channel: channelName(["presence-manager", "document", documentId]) })).toBe(
    refused,
  );
  expect(await own.subscribe({ ...auth, channel, channel_data: auth.channel_data?.replace("Petra", "Mara") })).toBe(
    refused,
  );
  expect(await own.subscribe({ ...auth, channel })).toBe("pusher_internal:subscription_succeeded");
  await mara.client.call("/revoke-share-link", link);
  // The signature still fits its connection, so the refusal comes from the lost right. It is asked
  // again until the revocation has taken hold.
  await eventually(async () => expect(await own.subscribe({ ...auth, channel })).toBe(refused));
});

it("passes on the latest of too many events, drops one too large, and a member who has fallen silent", async () => {
  const { documentId } = await mara.createDeck();
  const channel = channelName(["presence-manager", "document", documentId]);
  const hers = await listen(mara, channel);
  // Joins under a chosen client id with mara's right. With `autoPong` off the socket never answers
  // a ping, so it looks dead to the backend although it is open.
  async function join(clientId: string, autoPong: boolean) {
    const { socket, socketId, subscribe } = await connect({ autoPong });
    await subscribe({
      channel,
      ...(await mara.client.call("/authorize-channel", { channelName: channel, clientId, socketId })),
    });
    return socket;
  }
  await join("busy", true);
  const socket = await join("silent", false);
  const send = (data: object) => socket.send(JSON.stringify({ event: "client-change", channel, data }));
  // Neither this nor the event of 70,000 characters may end the connection, since the hundred
  // events after them still have to pass.
  socket.send("no frame");
  send({ eventId: -1, data: "x".repeat(70_000) });
  for (let eventId = 0; eventId < 100; eventId++) send({ eventId });
  await eventually(() => expect(hers.events().at(-1)).toBe("member_removed"));
  expect(hers.heard.at(-1)?.[1]).toMatchObject({ id: "silent" });
  const passed = hers.heard.filter(([event]) => event === "client-change").map(([, data]) => data);
  // Some of the 100 are left out, but the first 30 arrive in order and the last, 99, arrives too,
  // so the others end up with the latest state. Since the list starts at 0, the large event with
  // id -1 was dropped.
  expect(passed.length).toBeLessThan(100);
  expect(passed.slice(0, 30)).toEqual(Array.from({ length: 30 }, (_, eventId) => ({ eventId })));
  expect(passed.at(-1)).toEqual({ eventId: 99 });
  // The listening window answered its pings, so the same silence check left it connected.
  expect(hers.pusher.connection.state).toBe("connected");
});
