#!/bin/sh
# The profile lies on a disk of its own, which goes with the browser. To Chromium its user is the system's administrator,
# for whom it does not start in its sandbox.
exec unshare --mount --map-root-user sh -ec '
  mount -t tmpfs -o "size=$DISK_BYTES" tmpfs "$PROFILE"
  exec "$CHROMIUM" --no-sandbox "$@"' sh "$@"
